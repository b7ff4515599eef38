namespace Tidewarden.Client;

/// <summary>How far a stage's reward is. The numbers are the server's.</summary>
public enum RewardStatus { CanNotGet, CanGet, HasGot }

namespace Tidewarden.Client;

/// <summary>How far a raid has come.</summary>
public enum StealStatus { Inactive, Prepare, Ready, Stealing, Stole, Backing }

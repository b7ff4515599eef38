namespace Tidewarden.Client;

public enum GuardCardItemShowMode
{
    Normal,

    /// <summary>The player chooses what a wild card turns into.</summary>
    UseUniversalCardSeletion,
}

namespace Tidewarden.Client;

/// <summary>A player's profile card.</summary>
public sealed class UserCardData
{
    public SexClassify.Sex gender = SexClassify.Sex.female;
}

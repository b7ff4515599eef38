namespace Tidewarden.Client;

/// <summary>How a union's positions are shown: 1 chief, 2 deputy, 3 elder.</summary>
public static class UnionUtils
{
    public static Sprite? GetUnionMemberTypeBG(int position) => Archives.Find<Sprite>(position switch
    {
        1 => "kit/tile-gold",
        2 => "kit/tile-violet",
        _ => "kit/tile-green",
    });

    public static string GetUnionMemberTypeDesc(int position) => Language.GetText($"Chat.position.{position}");
}

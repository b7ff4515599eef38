namespace Tidewarden.Server;

/// <summary>Which position may do what, to whom.</summary>
internal static class UnionRights
{
    public static bool MayApprove(UnionPosition own) => own is >= UnionPosition.Chief and <= UnionPosition.Elder;

    public static bool MayModify(UnionPosition own) => own is UnionPosition.Chief or UnionPosition.Deputy;

    /// <summary>In the world room. Every member may ask friends.</summary>
    public static bool MayRecruit(UnionPosition own) => MayApprove(own);

    public static bool MayRemove(UnionPosition own, UnionPosition other) => MayApprove(own) && other == UnionPosition.Member;

    /// <summary>One step up or down, or the handing over of the chief's own position.</summary>
    public static bool MayAppoint(UnionPosition own, UnionPosition from, UnionPosition to) => (own, from, to) switch
    {
        (UnionPosition.Chief, UnionPosition.Deputy, UnionPosition.Chief) => true,
        (UnionPosition.Chief or UnionPosition.Deputy, UnionPosition.Elder, UnionPosition.Deputy) => true,
        (UnionPosition.Chief or UnionPosition.Deputy or UnionPosition.Elder, UnionPosition.Member, UnionPosition.Elder) => true,
        (UnionPosition.Chief, UnionPosition.Deputy, UnionPosition.Elder) => true,
        (UnionPosition.Chief or UnionPosition.Deputy, UnionPosition.Elder, UnionPosition.Member) => true,
        _ => false,
    };
}

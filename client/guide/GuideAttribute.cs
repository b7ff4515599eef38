namespace Tidewarden.Client;

/// <summary>Marks the class of a guide. A constructor with a parameter gets the first argument of <see cref="GuideMgr.ActiveGuide"/>.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class GuideAttribute(GuideID id) : Attribute
{
    public GuideID Id => id;
}

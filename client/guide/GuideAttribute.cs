namespace Tidewarden.Client;

/// <summary>Marks the class of a guide. Its constructor gets the arguments of <see cref="GuideMgr.ActiveGuide"/>.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class GuideAttribute(GuideID id) : Attribute
{
    public GuideID Id => id;
}

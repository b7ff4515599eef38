namespace Tidewarden.Server;

/// <summary>The name under which a record is saved. It stays when the class is renamed.</summary>
[AttributeUsage(AttributeTargets.Class)]
internal sealed class SavedAttribute(string name) : Attribute
{
    public string Name => name;
}

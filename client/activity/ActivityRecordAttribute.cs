namespace Tidewarden.Client;

/// <summary>Marks the <see cref="ActivityData"/> that is built for an activity. Its constructor takes the element of the server's list.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ActivityRecordAttribute(string id) : Attribute
{
    public string Id => id;
}

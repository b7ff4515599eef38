namespace Tidewarden.Client;

/// <summary>Keys for trying something out. They work only in development, and not while a text is typed.</summary>
public static class DeveloperKeys
{
    public static bool Pressed(Key key) => Application.IsDevelopment && Input.KeyPressed(key) && !InputField.TookKeys;
}

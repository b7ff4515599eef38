namespace Tidewarden.Client;

/// <summary>Keys that try something out. A player's keyboard never presses them.</summary>
public static class DeveloperKeys
{
    public static bool Pressed(Key key) => Application.IsDevelopment && Input.KeyPressed(key) && !InputField.TookKeys;
}

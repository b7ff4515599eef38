namespace Tidewarden.Client;

/// <summary>A property's key, and which one of its family: pet 3, card box 2.</summary>
public sealed record PropertyItem(string Key, int SubKey);

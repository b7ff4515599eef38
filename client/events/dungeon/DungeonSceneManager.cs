namespace Tidewarden.Client;

/// <summary>The scene of the battle against the sea monster. There is an instance only while that scene exists.</summary>
public sealed class DungeonSceneManager : ComponentSingleton<DungeonSceneManager>;

namespace Tidewarden.Client;

public enum DependencyStatus { Available, UnavailableOther }

/// <param name="Kind">"attacked", "raided" or "energyFull".</param>
/// <param name="Sender">The player behind it; empty for none.</param>
public sealed record PushMessage(string Kind, string Sender);

/// <summary>What the game asks of the push-messaging service. Answers and events come on the main thread.</summary>
public interface IPushMessagingSdk
{
    event EventHandler<PushMessage>? MessageReceived;

    event EventHandler<string>? TokenReceived;

    void CheckAndFixDependencies(Action<DependencyStatus> answer);

    /// <summary>The device's token follows.</summary>
    void EnableTokenRegistration();

    void Subscribe(string topic);
}

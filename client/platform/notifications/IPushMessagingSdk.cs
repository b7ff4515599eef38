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

    /// <summary>Registers the device. Its token comes later, with <see cref="TokenReceived"/>.</summary>
    void EnableTokenRegistration();

    void Subscribe(string topic);
}

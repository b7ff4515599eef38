using Google.Protobuf;

namespace Tidewarden.Server;

/// <summary>
/// A part of the game on the server. Every class derived from this one is found and made once a server; its methods marked
/// [Path], [Rpc], [Command], [Due] or [Seed] and the interfaces that it implements are all the registration there is.
/// Fields are neither saved nor undone: what must last belongs in <see cref="Player.State{T}()"/> or <see cref="Shared"/>.
/// </summary>
internal abstract class Feature
{
    protected Game Game { get; private set; } = null!;
    protected ServerClock Clock => Game.Clock;
    protected Dice Dice => Game.Dice;
    protected Tables Tables => Game.Tables;
    protected PlayerStore Players => Game.Players;
    protected SharedStore Shared => Game.Shared;
    protected Rewards Rewards => Game.Get<Rewards>();
    protected Pushes Pushes => Game.Get<Pushes>();
    protected DueDeeds Deeds => Game.Get<DueDeeds>();

    public static Feature Create(Type type, Game game)
    {
        var feature = (Feature)Activator.CreateInstance(type)!;
        feature.Game = game;
        return feature;
    }

    protected static Reply Ok() => new(ZALT_ERR.Init);

    /// <summary>An anonymous object or a JSON node goes under "data"; a protobuf message is the whole reply.</summary>
    protected static Reply Ok(object data) => data is IMessage message ? new Reply(ZALT_ERR.Init, message) : Ok().Beside("data", data);

    /// <summary>Whatever the request has changed is taken back.</summary>
    protected static Reply Refuse(ZALT_ERR code) => new(code);

    /// <summary>A text of content/texts/, in the player's language. What has been sent stays as it was when they choose another.</summary>
    protected string TextFor(Player player, string key) => Tables.TextOf(player.Language, key);

    protected T Get<T>() where T : Feature => Game.Get<T>();

    /// <summary>Tells every <see cref="IListener{T}"/>, inside the same transaction.</summary>
    protected void Raise<T>(T news) => Game.Raise(news);
}

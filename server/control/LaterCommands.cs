namespace Tidewarden.Server;

/// <summary>Control commands as due deeds: something happens to a player who does nothing.</summary>
internal sealed class LaterCommands : Feature
{
    [Command("later", "carries out another command after a time (later 40s send BeenWanted)")]
    public void Order(Player player, TimeSpan time, string line)
    {
        Read(line);
        Deeds.In((long)time.TotalSeconds, new Later(player.Uid, line));
    }

    [Due(Once = true)]
    private void CarryOut(Later deed)
    {
        (ControlCommand command, object?[] arguments) = Read(deed.Line);
        command.Invoke(Game, arguments, Players.Get(deed.Uid));
    }

    private (ControlCommand Command, object?[] Arguments) Read(string line)
    {
        (string name, string words) = ControlCommand.FirstWord(line);
        ControlCommand command = Game.Catalogue.Command(name);
        return (command, command.Read(words));
    }

    [Saved("laterCommand")]
    private sealed record Later(int Uid, string Line);
}

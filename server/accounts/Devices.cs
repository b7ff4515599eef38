namespace Tidewarden.Server;

/// <summary>What the player's device has said about notifications.</summary>
internal sealed class Devices : Feature, ILoginPart
{
    private const int MaxTokenLength = 512;

    // Hours in which a kind of notification may be shown, by the number of its switch in the settings.
    private static readonly (string From, string Until)[] Windows = [("08:00", "22:00"), ("22:00", "08:00")];

    public void AddToLogin(SignIn signIn, JsonObject reply)
    {
        var device = signIn.Player.State<DeviceState>();
        JsonObject hours = [], switches = [];
        for (int id = 1; id <= Windows.Length; id++)
        {
            hours[$"{id}"] = new JsonObject { ["startTime"] = Windows[id - 1].From, ["endTime"] = Windows[id - 1].Until };
            switches[$"{id}"] = device.SwitchedOff.Contains(id) ? 0 : 1;
        }

        reply["deviceToken"] = device.Token;
        reply["pushSwitch"] = new JsonObject { ["cfg"] = hours, ["info"] = switches };
    }

    [Path("report/token/")]
    public static Reply ReportToken(Player player, Form form)
    {
        string token = form.Text("token");
        if (token == "") return Refuse(ZALT_ERR.EPushtaskTokenEmpty);
        if (token.Length > MaxTokenLength) return Refuse(ZALT_ERR.EPushtaskTokenMaxLen);
        player.State<DeviceState>().Token = token;
        return Ok();
    }

    [Path("userinfo/pushSwitch")]
    public static Reply Switch(Player player, Form form)
    {
        int id = form.Int("id");
        if (id < 1 || id > Windows.Length) return Refuse(ZALT_ERR.EParamValidity);
        SortedSet<int> off = player.State<DeviceState>().SwitchedOff;
        if (form.Int("value") == 0) off.Add(id);
        else off.Remove(id);
        return Ok();
    }

    [Saved("device")]
    private sealed class DeviceState
    {
        public string Token { get; set; } = "";
        public SortedSet<int> SwitchedOff { get; } = [];
    }
}

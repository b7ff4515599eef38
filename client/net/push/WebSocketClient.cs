using System.Text.Json;

namespace Tidewarden.Client;

/// <summary>The push socket of one login. It hands each message to the methods that are marked with its <see cref="PushAttribute"/>.</summary>
public sealed class WebSocketClient : CorvaneWebSocketBase
{
    private int _timesOpened;

    static WebSocketClient() => World.Resetting += () => Current = null;

    /// <summary>Connects at once.</summary>
    public WebSocketClient()
    {
        _url = Global.userData.socketUrl;
        if (_url == "") LogError("socket url is empty!!");
        else ConnectSocket();
    }

    /// <summary>That of the running login.</summary>
    public static WebSocketClient? Current { get; private set; }

    /// <summary>
    /// Whether the line has been mended, so that something may have been lost. For the first one the server keeps all that it has to say since
    /// the login.
    /// </summary>
    public bool WasOpenBefore => _timesOpened > 1;

    /// <summary>The event by which open windows learn that the handlers have taken a message of this "msgType". Argument: the message.</summary>
    public static string EventOf(string msgType) => "Pushed_" + msgType;

    /// <summary>Acts on a message as if it had been pushed. A handler that fails is logged, and the others still get it.</summary>
    public static void Dispatch(JsonObject message)
    {
        string msgType = message.GetString("msgType");
        foreach (FeatureHook<PushAttribute> handler in FeatureHook<PushAttribute>.All)
        {
            if (handler.Mark.MsgType != msgType || (handler.Mark.Type is { } type && type != message.GetString("type"))) continue;
            try
            {
                if (handler.Call(message) is { } steps) CoroutineProxy.Start(steps);
            }
            catch (Exception error)
            {
                Engine.Log.Exception(error, "Push " + msgType);
            }
        }

        EventCenter.Invoke(EventOf(msgType), message);
    }

    /// <summary>A routine without an end. Every beat carries the time of this call.</summary>
    public IEnumerator Heartbeat() => StartHeartbeat(new SocketMsgInfo($$"""{"msgType":"hb", "time":{{NewDays.LocalTimeStamp}}}"""));

    public void Disconnect() => DisconnectSocket();

    /// <summary>Once this line breaks, the heartbeat opens no other.</summary>
    public void ReconnectNoMore() => _url = "";

    protected override string LogTag() => "[WebSocketClient]";

    protected override void OnSocketOpen(WebSocketConnection socket)
    {
        _timesOpened++;
        UserData player = Global.userData;
        string login = $$"""{"msgType":"login", "uid":{{player.uid}}, "mtkey":"{{JsonEncodedText.Encode(player.mtkey)}}"}""";
        SendSocketMsg(new SocketMsgInfo(login));
    }

    protected override void OnReceiveMessage(WebSocketConnection socket, string message)
    {
        if (JsonUtils.ParseJson(message) is JsonObject json) Dispatch(json);
    }

    [OnLogin(LoginStep.PushSocket)]
    private static void ConnectForLogin()
    {
        var client = new WebSocketClient();
        Current = client;

        // The heartbeat ends with the logout. A push after that would meet the managers and the player of the next login.
        CoroutineProxy.Start(client.Heartbeat()).Finally(client.Disconnect);
    }

    [OnLogin(LoginStep.DisconnectPushSocket)]
    private static void ForgetLogin()
    {
        Current?.Disconnect();
        Current = null;
    }
}

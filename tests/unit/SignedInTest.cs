using System.Text.Json.Nodes;
using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>Base of tests that begin on the main screen, with the real server behind it.</summary>
public abstract class SignedInTest : PlayTest
{
    /// <summary>The front window while no other is open.</summary>
    protected const WinID MainScreen = WinID.UIMainEntrance;

    protected static JsonObject Json(string text) => JsonNode.Parse(text.Replace('\'', '"'))!.AsObject();

    /// <summary>Gives the client a message as if the push socket had brought it. Its quotes are written as apostrophes.</summary>
    protected static void Push(string message) => WebSocketClient.Dispatch(Json(message));

    protected static void ShowActivities(params string[] ids)
    {
        foreach (string id in ids) ActivityCenterMgr.Instance.InsertAct(new ActivityData(id));
    }

    /// <param name="commands">For the server, before the login.</param>
    protected virtual void SignIn(params string[] commands)
    {
        foreach (string command in commands) Server(command);
        Play.SignIn().ExpectView("Wheel").ExpectWheelFree();
    }
}

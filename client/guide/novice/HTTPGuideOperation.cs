namespace Tidewarden.Client;

/// <summary>A request of the tutorial. Nothing is sent: four frames later it has the answer of <see cref="GuideServerNew"/>.</summary>
public sealed class HTTPGuideOperation(string gameUrl, Form? wwwForm, float timeout, bool processErrorCodeByDefault, byte[]? reqProtoBytes)
    : HTTPOperation(gameUrl, wwwForm, timeout, processErrorCodeByDefault, reqProtoBytes)
{
    private const int WaitedFrames = 4;

    private int _guideWaitedFrameCount;

    protected override string LogTag => "HTTPGuideOperation";

    public override bool MoveNext()
    {
        if (_isDone) return false;
        if (++_guideWaitedFrameCount <= WaitedFrames) return true;
        GuideServerNew.Respond(GameUrl, _wwwForm, this);
        _isDone = true;
        return false;
    }

    protected override void SendRequest() => LogSendRequestParam();
}

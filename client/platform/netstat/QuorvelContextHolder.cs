using Quorvel;

namespace Tidewarden.Client;

/// <summary>Brings frames and the program's lifecycle to the in-house library.</summary>
internal sealed class QuorvelContextHolder : Component
{
    public QuorvelContext Context { get; set; } = null!;

    protected override void Start() => Context.Start();

    protected override void Update() => Context.Update();

    // After the routines: one of them may have brought an answer for which background work waits.
    protected override void LateUpdate()
    {
        if (Clock.IsStepped) Context.FinishBackgroundWork(Web.Patience);
    }

    protected override void OnApplicationFocus(bool focus) => Context.OnApplicationFocus(focus);

    protected override void OnApplicationPause(bool paused) => Context.OnApplicationPause(paused);

    // The program's end destroys no nodes. This one is destroyed here, so that the library finishes a record that it is writing.
    protected override void OnApplicationQuit()
    {
        Context.OnApplicationQuit();
        Node.DestroyNow();
    }

    protected override void OnDestroy() => Context.Destroy();
}

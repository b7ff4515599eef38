namespace Tidewarden.Client;

/// <summary>Shows how long frames take, smoothed.</summary>
public sealed class FPSDisplay : Component
{
    private static Node? instance;

    [Bound] private Text _text = null!;

    private float _deltaTime;

    protected override void Awake()
    {
        Node.KeptAcrossScenes = true;
        GameDebuger.DestroyGo(instance);
        instance = Node;
    }

    protected override void Update() => _deltaTime += (Time.UnscaledDelta - _deltaTime) * 0.1f;

    protected override void LateUpdate()
    {
        Span<char> line = stackalloc char[40];
        if (_deltaTime > 0 && line.TryWrite($"{(int)(_deltaTime * 1000)} ms ({(int)(1 / _deltaTime)} fps)", out int length))
            _text.SetValue(line[..length]);
    }
}

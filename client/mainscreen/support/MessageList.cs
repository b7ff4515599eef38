namespace Tidewarden.Client;

/// <summary>A scrolling column of speech bubbles, with a pool for each kind of them.</summary>
public sealed class MessageList : Component
{
    private const int PoolSize = 20, ScrollFrames = 10;
    private const double DoubleClickSeconds = 0.5;

    [Bound] private ScrollView _scrollRect = null!;

    /// <summary>By kind.</summary>
    [Bound] private Template[] _itemPrefabs = [];

    private ObjectPool[] _itemPools = [];
    private Routine? _scrolling;
    private (object? What, double At) _lastQuestion;

    public T Add<T>(int kind, bool addToBottom = true) where T : Component
    {
        Node item = _itemPools[kind].Retrive();
        item.SetParent(_scrollRect.Content);
        item.SetBranchLayer(Node.Layer);
        item.LocalScale = Vector3.One;
        if (!addToBottom) item.SetAsFirstSibling();
        return item.Require<T>();
    }

    /// <summary>False for the second press of a double click, which asks for nothing new.</summary>
    public bool TakesQuestion(object question)
    {
        bool isNew = !Equals(question, _lastQuestion.What) || Clock.Uptime - _lastQuestion.At > DoubleClickSeconds;
        _lastQuestion = (question, Clock.Uptime);
        return isNew;
    }

    public void ClearList()
    {
        _lastQuestion = default;
        Array.ForEach(_itemPools, pool => pool.Recycle());
    }

    /// <summary>Glides to the newest bubble, with a plop.</summary>
    public void ResetToBottom()
    {
        AudioPlayer.Play("HelpBubble.mp3");
        _scrolling?.Stop();
        if (IsRunning) _scrolling = Run(Glide());
    }

    public void JumpToBottom() => _scrollRect.VerticalPosition = 0;

    protected override void Awake() => _itemPools = Array.ConvertAll(_itemPrefabs, template => new ObjectPool(template, PoolSize, autoRecycle: true));

    protected override void OnDestroy() => Array.ForEach(_itemPools, pool => pool.Destroy());

    private IEnumerator Glide()
    {
        yield return null;
        float start = _scrollRect.VerticalPosition;
        for (int left = ScrollFrames - 1; left >= 0 && start > 0; left--)
        {
            _scrollRect.VerticalPosition = start * left / ScrollFrames;
            yield return null;
        }
    }
}

using System.Text;

namespace Tidewarden.Client;

/// <summary>
/// A text with pictures and objects in its lines (<see cref="QuadTag"/>) and underlined links (<see cref="RichTextUnderlineTag"/>).
/// Only its links catch the pointer.
/// </summary>
public sealed class RichText : Text, IPointerClickHandler
{
    private readonly List<QuadTag> _quadInfoList = [];
    private readonly RichTextObjects _objects;
    private readonly RichTextUnderlines _underlines;

    // Bound, so that a copy of a living text knows which of its children were made for the original.
    [Bound] private List<Node> _made = [];

    private Action<string, string?>? _clickAction;
    private string _originText = "";
    private bool _isAwake, _needFresh;

    public RichText()
    {
        _objects = new RichTextObjects(this, Compose);
        _underlines = new RichTextUnderlines(this);
        CatchesPointer = true;
    }

    /// <summary>With its markup, as it was set.</summary>
    public override string Value
    {
        get => _originText;
        set
        {
            if (value == _originText) return;
            _originText = value ?? "";
            ReloadData();
        }
    }

    /// <summary>Without tags it has neither pictures nor links, and shows its value as it stands.</summary>
    public override bool Tags
    {
        get => base.Tags;
        set
        {
            bool had = Tags;
            base.Tags = value;
            if (value != had) ReloadData();
        }
    }

    /// <summary>What is laid out: each quad tag has become the engine's placeholder.</summary>
    public string DisplayText => base.Value;

    public IReadOnlyList<RichTextEvent> Links => _underlines.Events;

    /// <summary>Markup is read from a string, so here a new value makes one.</summary>
    public override void SetValue(ReadOnlySpan<char> value)
    {
        if (!value.SequenceEqual(_originText)) Value = new string(value);
    }

    /// <summary>The listener gets a pressed link's name and parameter.</summary>
    public void SetListener(Action<string, string?>? action) => _clickAction = action;

    /// <summary>Makes the pictures and objects anew, as after a change of the <see cref="ObjectCache"/>.</summary>
    public void ReloadData()
    {
        ClearTags();
        if (Tags) _quadInfoList.AddRange(RichTextContentParser.ParseQuads(_originText));
        // While a template or a copy is still being filled, the cache beside the text is not there yet.
        if (_isAwake) _quadInfoList.ForEach(_objects.Create);
        Compose();
    }

    /// <summary>Hands the parameter to the <see cref="RichTextPrefabSetterBase"/> of each object with this id, once it is shown.</summary>
    public void InitRichTextPrefab(string quadId, object? param)
    {
        foreach (QuadTag quad in _quadInfoList.Where(quad => quad.subType == QuadTypes.Prefab && quad.id == quadId))
            quad.OnShown = shown => shown.Get<RichTextPrefabSetterBase>()?.Init(param);
        _needFresh = true;
    }

    public override bool Contains(Vector2 local) => _underlines.LinkAt(local) is not null;

    public void OnPointerClick(PointerEvent pointer)
    {
        if (_underlines.LinkAt(pointer.LocalIn(Node)) is { } link) _clickAction?.Invoke(link.name, link.parameter);
    }

    internal Node Adopt(Node child)
    {
        _made.Add(child);
        child.SetBranchLayer(Node.Layer);
        return child;
    }

    protected override void Awake()
    {
        _isAwake = true;
        DestroyMade();

        // A template may have set the value before the style or the switch.
        if (!Tags) _quadInfoList.Clear();
        else if (_quadInfoList.Count == 0) _quadInfoList.AddRange(RichTextContentParser.ParseQuads(_originText));
        _quadInfoList.ForEach(_objects.Create);
        Compose();
    }

    // Whatever changes the letters comes by here: size, font, alignment.
    protected override void Build(QuadMesh mesh)
    {
        base.Build(mesh);
        _needFresh = true;
    }

    protected override void LateUpdate()
    {
        if (_needFresh) Place();
    }

    // At once: the layout comes after LateUpdate, and the pictures would lag a frame behind the letters.
    protected override void OnRectChanged()
    {
        base.OnRectChanged();
        Place();
    }

    protected override void OnDestroy()
    {
        ClearTags();
        _objects.UnloadIcons();
    }

    private void Compose()
    {
        var shown = new StringBuilder();
        int copied = 0;
        foreach (QuadTag quad in _quadInfoList)
        {
            quad.FiguralQuadParam();
            quad.start = shown.Append(_originText.AsSpan(copied..quad.Source.Start)).Length;
            quad.end = shown.Append(quad.GetTagText()).Length;
            copied = quad.Source.End.Value;
        }

        base.Value = shown.Append(_originText.AsSpan(copied)).ToString();
        _underlines.Read(Tags ? DisplayText : "");
        _needFresh = true;
    }

    private void Place()
    {
        _needFresh = false;
        _underlines.Place();
        for (int i = 0; i < _quadInfoList.Count; i++)
            if (_quadInfoList[i].canShow) Place(_quadInfoList[i], _quadInfoList[i].holderGameObject!);
    }

    private void Place(QuadTag quad, Node holder)
    {
        Box room = CharacterBoxes[quad.start];
        float scale = quad.scale * Placed.Scale; // a text that shrinks to fit takes its pictures along
        quad.position = room.Center - Rect.Area.Center;
        holder.LocalScale = new Vector3(scale, scale, 1);
        holder.EnsureRect().AnchoredPosition = quad.GetGameObjectPosition();
        holder.SetActive(!room.IsEmpty);
        if (!holder.Active || quad.OnShown is not { } onShown) return;
        quad.OnShown = null;
        onShown(holder);
    }

    private void ClearTags()
    {
        _objects.Clear();
        _underlines.Clear();
        _quadInfoList.Clear();
        DestroyMade();
    }

    // Switched off too, because a change late in the frame would still draw them.
    private void DestroyMade()
    {
        foreach (Node child in _made)
        {
            child.SetActive(false);
            child.Destroy();
        }

        _made.Clear();
    }
}

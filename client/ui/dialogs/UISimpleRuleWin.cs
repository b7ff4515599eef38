namespace Tidewarden.Client;

/// <summary>
/// A feature's rules, in the short window or the tall one. Under a prefix P the flat list is P0, P1 ...; titles are P.ruleTitles0 ...
/// and the lines of title 0 are P.ruleContents0_0 ...
/// </summary>
public sealed class UISimpleRuleWin : UIWin<SimpleRuleWinOpenParam>
{
    [Bound] private Template _ruleItemPrefab = null!;
    [Bound] private Template _ruleTitleItem = null!;
    [Bound] private Node _contentTrans = null!;
    [Bound] private Node _frame = null!;

    /// <summary>The height up to which the frame grows with its text. With a value below its own height, the frame does not grow.</summary>
    [Bound] private float _mostHeight;

    private float _leastHeight;

    public static IEnumerator Show(string languageKeyPrefix, bool openShortWin = true, RuleOpenType type = RuleOpenType.SingleIndex)
    {
        if (string.IsNullOrEmpty(languageKeyPrefix)) Debug.LogError("Wrong languageKeyPrefix to show RuleWins");
        else yield return Open(openShortWin, new SimpleRuleWinOpenParam(type, languageKeyPrefix));
    }

    public static IEnumerator Show(string[]? contents, bool openShortWin = true)
    {
        if (contents is null or []) Debug.LogError("No contents to show RuleWins");
        else yield return Open(openShortWin, new SimpleRuleWinOpenParam(RuleOpenType.SingleIndex, detailContents: contents));
    }

    public static IEnumerator Show(string[]? titles, string[][]? contents, bool openShortWin = false)
    {
        if (titles is null or []) Debug.LogError("No titles to show RuleWins");
        else if (contents?.Length != titles.Length) Debug.LogError("Titles to show RuleWins");
        else yield return Open(openShortWin, new SimpleRuleWinOpenParam(RuleOpenType.TitleIndex, ruleTitles: titles, doubleConts: contents));
    }

    public static string[] GetSingleContsByLggKey(string key) => Language.GetArray(key);

    /// <summary>The lines of each title; null when there is no title.</summary>
    public static string[][]? GetDoubleContsByLggKey(string key, out string[] titles)
    {
        titles = Language.GetArray(key + ".ruleTitles");
        return titles is [] ? null : [.. titles.Select((_, index) => Language.GetArray($"{key}.ruleContents{index}_"))];
    }

    protected override void OnAwake() => _leastHeight = _frame.Rect!.Height;

    protected override void OnOpen(SimpleRuleWinOpenParam param) => Run(Fill(param));

    private static IEnumerator Open(bool shortWin, SimpleRuleWinOpenParam param) =>
        UIManager.Instance.OpenWin(shortWin ? WinID.UISimpleRuleWin : WinID.UIRuleWin, null, param);

    private IEnumerator Fill(SimpleRuleWinOpenParam param)
    {
        bool titled = param.type == RuleOpenType.TitleIndex;
        bool hasTexts = titled ? param.titles is not null && param.doubleContents is not null : param.contents is not null;
        if (!hasTexts)
        {
            if (string.IsNullOrEmpty(param.languageKeyPrefix))
            {
                Debug.LogError("Wrong openParams:");
                yield break;
            }

            if (titled) param.doubleContents = GetDoubleContsByLggKey(param.languageKeyPrefix, out param.titles);
            else param.contents = GetSingleContsByLggKey(param.languageKeyPrefix);
        }

        if (titled)
        {
            FillTitles(param.titles!, param.doubleContents ?? []);
        }
        else if (param.contents is { Length: > 0 } lines)
        {
            FillRows<UIRuleDetailItem>(_ruleItemPrefab, lines.Length, (row, i) => row.Init(i + 1, lines[i]));
        }
        _contentTrans.Rect!.AnchoredPosition = Vector2.Zero;
        FitFrame();
        yield return Wait.Seconds(0.1f);
        Layout.RebuildNow(Node);
    }

    private void FitFrame()
    {
        if (_mostHeight <= _leastHeight) return;
        Layout.RebuildNow(Node);
        float margins = _frame.Rect!.Height - _contentTrans.Parent!.Rect!.Height;
        _frame.Rect.Height = Math.Clamp(_contentTrans.Rect!.Height + margins, _leastHeight, _mostHeight);
    }

    private void FillTitles(string[] titles, string[][] lines)
    {
        FillRows<UIRuleTitlesItem>(_ruleTitleItem, titles.Length, (row, i) =>
        {
            row.InitTitle(i + 1, titles[i]);
            row.InitContents(lines.ElementAtOrDefault(i) ?? []);
        });
    }

    private void FillRows<T>(Template template, int count, Action<T, int> fill) where T : Component
    {
        // The window is reused, and its last opening may have shown the other kind of rows.
        foreach (Node other in _contentTrans.Children.Where(child => child.Get<T>() is null).ToArray())
            other.DestroyNow();
        while (_contentTrans.Children.Count < count) template.Instantiate(_contentTrans);
        for (int i = 0; i < _contentTrans.Children.Count; i++)
        {
            Node row = _contentTrans.Children[i];
            row.SetActive(i < count);
            if (i < count) fill(row.Require<T>(), i);
        }
    }

    [WindowSample(WinID.UISimpleRuleWin)]
    private static SimpleRuleWinOpenParam ShortSample() => new(RuleOpenType.SingleIndex, detailContents:
    [
        "Spin the wheel to win coins.", "Spend them on your island: every building has five levels, and each level earns a star.",
        "A shield keeps off one attack.",
    ]);

    [WindowSample(WinID.UIRuleWin)]
    private static SimpleRuleWinOpenParam TallSample() => new(RuleOpenType.TitleIndex, ruleTitles: ["Spinning", "Attacks", "Raids"], doubleConts:
    [
        ["Each spin takes one energy.", "Raise your bet to multiply whatever the wheel gives you."],
        ["Pick a building on another island and fire.", "A shield stops the shot, but you still win some coins."],
        ["Guess which of three islands hides the richest chest, and take a share of its coins."],
    ]);
}

namespace Tidewarden.Client;

/// <summary>The line that says what a function takes.</summary>
public sealed class UIUnlockStar : Component
{
    [Bound] private Text _txt0 = null!, _txt1 = null!;
    [Bound] private Node _star = null!;

    public void Init(FucUnlockItemData data)
    {
        _txt1.Node.SetActive(data.LimitType == FucUnlockLimitType.Star);
        _star.SetActive(data.LimitType == FucUnlockLimitType.Star);
        SetDescText(data);
    }

    public void SetDescText(FucUnlockItemData data) => _txt0.Value = data.LimitType switch
    {
        FucUnlockLimitType.MixCondition => StringUtils.Format(Language.GetText("FuncUnlock.mix.desc"), data.UnlockIsland, data.ExtraParam),
        FucUnlockLimitType.Planet => StringUtils.Format(Language.GetText("FuncUnlock.Island.desc"), data.UnlockIsland),
        FucUnlockLimitType.Star => StringUtils.Format(Language.GetText("UIFucUnlockAni.StarNum.Half1"), data.Star),
        _ => "",
    };
}

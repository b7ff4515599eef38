namespace Tidewarden.Client;

/// <summary>The bar of tickets in the card window.</summary>
public sealed class ScratchCollectProcess : Component
{
    [Bound] public Text processText = null!;

    [Bound] private Text _processTips = null!;
    [Bound] private Node _processBar = null!;
    [Bound] private UIFillSlicedImage _slider = null!;
    [Bound] private Text _gainCardNum = null!;
    [Bound] private Text _buyTips = null!;

    /// <summary>What brings tickets.</summary>
    [Bound] private Node _sources = null!;
    [Bound] private Animator _anim = null!;

    private bool _showProcess;
    private int _hasNum, _targetNum;

    public void SetProcess()
    {
        ScratchCardData.ProcessData bar = ScratchCardMgr.Instance.Data.processData;
        _showProcess = bar.showProcess;
        _hasNum = bar.hasPoints;
        _targetNum = bar.needPoints;
        _gainCardNum.Value = $"{bar.targetCardNum}";
        processText.Value = $"{_hasNum}/{_targetNum}";
        _processBar.SetActive(_showProcess);
        _sources.SetActive(_showProcess);
        _processTips.Value = Language.GetText(_showProcess ? "ScratchCard.Process.Tips" : "ScratchCard.Process.NoMore");
        if (_showProcess) _slider.sliceFillAmount = _targetNum > 0 ? _hasNum / (float)_targetNum : 0;
    }

    public void SetBuyTips(bool finishTask) => _buyTips.Value = finishTask
        ? Language.GetText("ScratchCard.QuickBuyTip0")
        : Language.GetText("ScratchCard.QuickBuyTip1", ScratchCardMgr.Instance.Data.PriceConfig?.DefaultBuyNum ?? 0);

    /// <summary>A routine: the bar fills up.</summary>
    public IEnumerator SetFull(float sliderTime, float waitTime)
    {
        AudioPlayer.Play("ScratchCardProcessAdd.mp3");
        if (!_showProcess) yield break;
        int shown = _hasNum;
        yield return Tween.To(_slider.sliceFillAmount, 1f, sliderTime, fill =>
        {
            _slider.sliceFillAmount = fill;
            int count = (int)(fill * _targetNum);
            if (count == shown) return;
            shown = count;
            processText.Value = $"{count}/{_targetNum}";
        }).For(this);
        _anim.SetTrigger("FullTrigger");
        processText.Value = $"{_targetNum}/{_targetNum}";
        yield return Wait.Seconds(waitTime);
    }
}

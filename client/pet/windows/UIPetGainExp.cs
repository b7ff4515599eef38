namespace Tidewarden.Client;

/// <summary>A pet's bar fills, through as many levels as it has gained. The window closes itself; whoever opened it pays the stars.</summary>
public sealed class UIPetGainExp : UIWin<UIPetGainExp.PetGainExpOpenParam>
{
    private const float expPosMax = 390;

    [Bound] private UIFillSlicedImage _expSlider = null!;
    [Bound] private Text _lvText = null!, _lvExpText = null!, _lvUpText = null!, _lvUpGainStarText = null!, _petSkillText = null!;
    [Bound] private Node _bgGo = null!, _sliderGo = null!, _levelUpDetailBottom = null!, _petEffectPos = null!;
    [Bound] private Template _petLvUpEffectGo = null!;
    [Bound] private Animator _detailAnim = null!;

    private readonly AnimParam _animParam = new();
    private readonly List<PetLvUpEffect> _listLvUpEffect = [];
    private Node _expShakeParticle = null!;
    private Routine? _cShowModel;

    public sealed record PetGainExpOpenParam(PetData FirstData, PetData LastData, int TotalRwdStar);

    /// <summary>One run of the bar: experience from and to, in a level that costs so much.</summary>
    public readonly record struct Fill(int From, int To, int Cost);

    /// <summary>One for each level touched. Only the first and the last cost are known; those between are estimated, in whole tens.</summary>
    public static Fill[] FillsOf(PetData first, PetData last)
    {
        int gained = last.Level - first.Level;
        if (gained <= 0) return [new Fill(first.ExpValue, last.ExpValue, first.LevelUpConsume)];
        int step = (last.LevelUpConsume - first.LevelUpConsume) / gained / 10 * 10;
        return
        [
            new Fill(first.ExpValue, first.LevelUpConsume, first.LevelUpConsume),
            .. Enumerable.Range(1, gained - 1).Select(i => first.LevelUpConsume + i * step).Select(cost => new Fill(0, cost, cost)),
            new Fill(0, last.ExpValue, last.LevelUpConsume),
        ];
    }

    protected override void OnAwake() => _expShakeParticle = _sliderGo.Find("Effect")!;

    protected override void OnOpen(PetGainExpOpenParam param)
    {
        foreach (Node part in (Node[])[_bgGo, _sliderGo, _expShakeParticle]) part.SetActive(false);
        AudioPlayer.Play("petDetailShowTime.mp3");
        _cShowModel = CoroutineProxy.Start(PetCameraController.Instance.DrawPet(param.FirstData.Id, new Vector3(0, -1.5f, 0), 42, from: 0.2f));
        Run(Show(param));
    }

    protected override void OnClose()
    {
        base.OnClose();
        StopRoutines();
        Tween.StopAll(this);
        _cShowModel?.Stop();
        _cShowModel = null;
        PetCameraController.Instance.HideDraw();
        foreach (PetLvUpEffect effect in _listLvUpEffect) effect.Alive()?.BreakOff();
        _listLvUpEffect.Clear();
    }

    [WindowSample(WinID.UIPetGainExp)]
    private static PetGainExpOpenParam Sample()
    {
        var first = new PetData(new pb.PetItem { Id = PetID.turtle, Lv = 3, Exp = 50, UpExp = 100 });
        var last = new PetData(new pb.PetItem { Id = PetID.turtle, Lv = 5, Exp = 20, UpExp = 140 });
        return new PetGainExpOpenParam(first, last, TotalRwdStar: 2);
    }

    private IEnumerator Show(PetGainExpOpenParam param)
    {
        (PetData first, PetData last, int stars) = param;
        bool isPassive = first.SkillType == PetSkillType.passive;
        Fill[] fills = FillsOf(first, last);
        _petSkillText.Node.SetActive(isPassive);
        _petSkillText.Color = Color.White.WithAlpha(0);
        _levelUpDetailBottom.SetActive(fills.Length > 1);
        _lvText.Value = $"{first.Level}";
        _lvUpText.Value = $"{first.Level}->{last.Level}";
        _lvUpGainStarText.Value = $"+{stars}";
        SetExp(first.ExpValue, first.LevelUpConsume, first.IsGrown);
        yield return Wait.Seconds(_animParam.bgShowTime);

        _bgGo.SetActive(true);
        if (isPassive)
        {
            yield return Wait.Seconds(_animParam.petSkillDescShowTime);
            _petSkillText.Value = Language.GetText("Pet.PassiveSkillDesc" + first.Id);
            yield return _petSkillText.FadeTo(1, _animParam.petSkillDescPlayTime);
        }

        yield return Wait.Seconds(_animParam.sliderShowTime);
        _sliderGo.LocalScale = new Vector3(1, 0, 1);
        _sliderGo.SetActive(true);
        yield return _sliderGo.ScaleTo(1, _animParam.sliderDropTime);
        yield return Wait.Seconds(_animParam.sliderWaitTime);
        yield return PlayAddExp(first, last, fills);
        Close();
    }

    private IEnumerator PlayAddExp(PetData first, PetData last, Fill[] fills)
    {
        _expShakeParticle.SetActive(true);
        foreach ((int index, Fill fill) in fills.Index())
        {
            bool isGrown = index == fills.Length - 1 && last.IsGrown;
            yield return Tween.To((float)fill.From, fill.To, _animParam.expAddTime, exp => SetExp(exp, fill.Cost, isGrown))
                .Eased(Ease.OutSine).For(this);
            if (fills.Length == 1) break;
            Tween punch = _lvText.Node.PunchScale(new Vector3(1.5f), _animParam.levelChangeTime, vibrato: 1, elasticity: 1).Eased(Ease.OutSine);
            if (index == fills.Length - 1) break;
            Run(PlayLvUpEffect(first.Id));
            _lvText.Value = $"{first.Level + index + 1}";
            yield return punch;
        }

        _expShakeParticle.SetActive(false);
        if (fills.Length == 1)
        {
            EventCenter.Invoke(EventNames.PetRawImg, Utils.Hash("id", first.Id, "click", true));
            yield return Wait.Seconds(_animParam.playHappyTime);
            yield break;
        }

        yield return Wait.Seconds(_animParam.bottomShowTime);
        _detailAnim.SetTrigger("Show");
        yield return Wait.Seconds(_animParam.bottomScaleTime + Math.Max(0, _animParam.playHappyTime - _animParam.bottomShowTime));
    }

    private IEnumerator PlayLvUpEffect(int id)
    {
        yield return null;
        var effect = _petLvUpEffectGo.Instantiate<PetLvUpEffect>();
        _listLvUpEffect.Add(effect);
        effect.Show(_petEffectPos.Position, id, () => _listLvUpEffect.Remove(effect));
    }

    private void SetExp(float exp, int cost, bool isGrown)
    {
        _lvExpText.Value = isGrown ? "Max" : $"{Utils.FormatNum((int)exp)}/{Utils.FormatNum(cost)}";
        _expSlider.sliceFillAmount = isGrown ? 1 : Maths.Clamp01(exp / Math.Max(1, cost));
        _expShakeParticle.Rect!.AnchoredPosition = new Vector2(expPosMax * _expSlider.sliceFillAmount, 0);
    }

    /// <summary>Seconds.</summary>
    private sealed record AnimParam(
        float bgShowTime = 0.2f, float petSkillDescShowTime = 0.1f, float petSkillDescPlayTime = 1.2f, float sliderShowTime = 0.2f,
        float sliderDropTime = 0.3f, float sliderWaitTime = 0.2f, float expAddTime = 0.6f, float levelChangeTime = 0.5f,
        float bottomShowTime = 1, float bottomScaleTime = 0.3f, float playHappyTime = 1.5f);
}

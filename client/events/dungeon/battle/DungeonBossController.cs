namespace Tidewarden.Client;

public enum BossStatus { None, Awake, Weak, Dead, Fly, Hit_1, Hit_2, Hit_3, Sleep, Laugh }

/// <summary>The monster itself, with its name and its health.</summary>
public sealed class DungeonBossController : Component
{
    [Bound] private Skeleton _bossSkeleton = null!;
    [Bound] private DungeonHpManager _bossHp = null!;
    [Bound] private Text _bossNameTxt = null!;

    public BossStatus CurrentStatus { get; private set; }

    public bool IsHiting => CurrentStatus is BossStatus.Hit_1 or BossStatus.Hit_2 or BossStatus.Hit_3;

    public static string GetAnimationName(BossStatus status) => status switch
    {
        BossStatus.Awake => "wakeup",
        BossStatus.Weak => "weak",
        BossStatus.Dead => "dead",
        BossStatus.Fly => "fly",
        BossStatus.Hit_1 => "hit1",
        BossStatus.Hit_2 => "hit2",
        BossStatus.Hit_3 => "hit3",
        BossStatus.Sleep => "sleep",
        BossStatus.Laugh => "chaofeng",
        _ => "",
    };

    public bool IsStatus(BossStatus status) => CurrentStatus == status;

    /// <summary>Seconds.</summary>
    public float GetAnimationTime(BossStatus status) => _bossSkeleton.Data?.FindAnimation(GetAnimationName(status))?.Length ?? 0;

    /// <summary>A routine of one frame. The status holds at once.</summary>
    public IEnumerator PlayAnimation(BossStatus status, bool loop, float timeSpeed = 1)
    {
        CurrentStatus = status;
        return Switch(status, loop, timeSpeed);
    }

    public void Play(BossStatus status, bool loop) => Run(PlayAnimation(status, loop));

    public void SetBossName(string bossName) => _bossNameTxt.Value = bossName;

    public void RefreshBossHp()
    {
        DungeonMgr mgr = DungeonMgr.Instance;
        bool isLesson = mgr.Data!.isGuiding && (mgr.IsStage(DungeonStage.NotInBattle) || mgr.IsStage(DungeonStage.InMyBattle));
        SetBossName(Language.GetText(isLesson ? "UI.Dungeon.BossName.Guide" : "UI.Dungeon.BossName"));
        _bossHp.SetHp(mgr.GetCurrentBossHp(), mgr.GetCurrentBossTotalHp());
        bool isAwake = mgr.IsInBattle() || mgr.IsSelfBossSummoned;
        _bossHp.Node.SetActive(isAwake && mgr.GetCurrentBossHp() > 0);
    }

    private IEnumerator Switch(BossStatus status, bool loop, float timeSpeed)
    {
        yield return Wait.EndOfFrame;

        // Another animation may have been asked for in the same frame.
        if (CurrentStatus == status) _bossSkeleton.Play(GetAnimationName(status), loop, timeSpeed);
    }
}

/// <summary>A monster's health, as a bar and in numbers.</summary>
public sealed class DungeonHpManager : Component
{
    [Bound] private Rect _hpObj = null!;
    [Bound] private Text _hp = null!;

    private int _remainHp, _totalHp;

    /// <summary>The whole width, once it is known.</summary>
    private float _maxSize;

    public void SetHp(int remain, int total)
    {
        _remainHp = remain;
        _totalHp = total;
        UpdateLength();
    }

    public void UpdateLength()
    {
        if (_totalHp <= 0) return;
        if (_maxSize == 0) _maxSize = _hpObj.Width;
        _hpObj.Width = _maxSize * Math.Clamp(_remainHp, 0, _totalHp) / _totalHp;
        _hp.Value = $"{_remainHp}/{_totalHp}";
    }
}

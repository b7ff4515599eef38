namespace Tidewarden.Client;

/// <summary>What a builder is offered whose coins have run short.</summary>
internal sealed class BuildOffers
{
    private readonly GameTask _task;
    private (int Index, int Level) _lastBought;

    /// <summary>Once a visit is enough for somebody who has not asked.</summary>
    private bool _hasOffered;

    public BuildOffers() => _task = new GameTask(CheckMoneyNotEnough, TaskPriority.Guide, TaskPredicate.IsQuiet);

    public static void OnMoneyNotEnough(long price, bool isRepair, bool isAsked = true)
    {
        if (Global.userData.IsOnNoviceGuide || isRepair && GiftBagMgr.Instance.TryTriggerTriplePayGiftBag(GiftBagType.ThirdPay)) return;
        ShortCutManager.Instance.SetQuickPayMoney(price);
        ShortCutManager.Instance.Show(ShopType.Money, new ReportModules(ReportPrimaryModuleID.build), isAsked);
    }

    /// <summary>A guest who has bought a level is told, once the hand rests, if the next one is out of reach and so are all others.</summary>
    public void CheckMoneyNotEnoughTask(int index, int level)
    {
        TaskManager tasks = TaskManager.Instance;
        if (_hasOffered || !Global.IsGuest || Global.islandData.IsCompleted
            || tasks.IsTaskInvoke(GameTaskNames.Notification) || tasks.IsTaskInvoke(GameTaskNames.BeyondFriend)) return;
        _lastBought = (index, level);
        _task.Invoke();
    }

    public void Drop() => _task.Complete();

    private void CheckMoneyNotEnough()
    {
        long price = Global.islandData.GetBuildingPrice(_lastBought.Index, _lastBought.Level);
        if (Global.userData.Money.Value >= price || BuildMgr.Instance.CanBuildNum > 0) return;
        _hasOffered = true;
        OnMoneyNotEnough(price, isRepair: false, isAsked: false);
    }
}

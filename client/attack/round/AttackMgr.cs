namespace Tidewarden.Client;

/// <summary>Sends the shot, and hands the answer to the round.</summary>
public sealed class AttackMgr : ComponentSingleton<AttackMgr>
{
    private bool _requestingShoot;

    private static AttackController Round => AttackController.Instance;

    /// <summary>Whether a target that was chosen as a friend, or through one, still is. If not, the player is told.</summary>
    public static bool IsAttackRelationValid(IslandData? island)
    {
        bool valid = island?.attackTargetType switch
        {
            AttackTargetType.SecondDegreeFriend => FriendMgr.Instance.HasAnyoneFriendInUidList(island.parentFriendUidList),
            AttackTargetType.Friend => FriendMgr.Instance.HasFriendExceptUnion(island.Uid),
            _ => true,
        };
        if (!valid) TopTip.Show(Language.GetText("AttackTarget.FriendChanged"));
        return valid;
    }

    /// <param name="building">Its number, from 1.</param>
    public static Form GetRequestShootForm(IslandData islandData, int building)
    {
        var form = new Form
        {
            ["puid"] = islandData.Uid, ["tab"] = islandData.attackTargetTab, ["id"] = building, ["type"] = (int)islandData.attackTargetType,
        };
        if (islandData.attackTargetType == AttackTargetType.SecondDegreeFriend)
            form.Add("tofrienduid", FriendMgr.Instance.GetFriendUidFromList(islandData.parentFriendUidList));
        if (UISkillSelector.IsUsingAnyPet) form.Add("pid", UISkillSelector.UsingId);
        return form;
    }

    /// <summary>When it says no, the round has already gone back to its random target.</summary>
    public bool PreCheckBeforeAttack()
    {
        if (IsAttackRelationValid(Round.CurrentIslandData)) return true;
        EventCenter.Invoke(EventNames.PetUseSkill, new Hashtable { ["ret"] = -1 });
        Round.OnAttackFail((int)pb.ZALT_ERR.EUserWeaponAttackTypeFriend);
        return false;
    }

    /// <summary>A routine. The callback is told whether the server took the shot, after the round has had the answer.</summary>
    public IEnumerator RequestShoot(int goalBuildingIndex, Action<bool>? callback)
    {
        IslandData? island = Round.CurrentIslandData;
        if (_requestingShoot || island is null)
        {
            Debug.LogError($"Can not request shoot. requesting: {_requestingShoot}  currentIslandData: {island is null}");
            yield break;
        }

        HTTPOperation request = HTTP.Submit(URLs.AttackRequest, GetRequestShootForm(island, goalBuildingIndex + 1));
        _requestingShoot = true;
        try
        {
            yield return request;
        }
        finally
        {
            _requestingShoot = false;
        }

        JsonNode? reply = request.GetJsonData();
        OnRequestAttackResult(reply, Round.StartShoot);
        bool accepted = reply.GetRequestRet() == 0;
        if (accepted) TrackerReportMgr.Instance.ReportAttack((int)island.attackTargetType);
        callback?.Invoke(accepted);
    }

    public override void ClearDataAndStatus() => _requestingShoot = false;

    private static void OnRequestAttackResult(JsonNode? json, Action<JsonNode?> startPlayAttackHandler)
    {
        if (!json.HasKey("ret"))
        {
            NetUtils.BadNetwork();
            Round.OnAttackFailToTryAgain();
            return;
        }

        int code = json.GetRequestRet();
        bool wasPaidBefore = code != 0 && json.HasKey("money"); // the earlier answer was lost
        bool hasOwnPoints = UISkillSelector.UsingId is PetID.electricEel or PetID.shark; // any other pet counts like none, as on the server
        if (!hasOwnPoints && (code == 0 || wasPaidBefore))
            EventCenter.Invoke(EventNames.ActivityStatistic, StatisticNames.AttackNoPet);
        if (code != 0)
        {
            if (wasPaidBefore)
            {
                Global.userData.Money.SetTotal(json.GetLong("money"), json);
                PetMgr.Instance.LoadDatas(); // the pet that it called has worked, too
            }

            if (code == (int)pb.ZALT_ERR.EUserWeaponAttackTypeFriend) TopTip.Show(ErrorCodeHelper.GetErrorMessage(code)!);
            Round.OnAttackFail(code);
            return;
        }

        Round.OnAttackRequestSuccess(json);
        startPlayAttackHandler(json);
    }
}

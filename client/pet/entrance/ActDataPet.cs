namespace Tidewarden.Client;

/// <summary>The pets' entrance, which is no button in a bar but a pet beside the wheel.</summary>
[ActivityRecord(ActivityName.Pet)]
public sealed class ActDataPet : ActivityData
{
    private GameAssetRequest? _request;

    public ActDataPet(JsonNode? json) : base(json)
    {
        ClickModuleID = ReportEntranceClickModuleID.pet;
        CoroutineProxy.Start(LoadEntrance());
    }

    public override bool IsShowAble() => !HasRunOut && FucUnlockMgr.Instance.IsActOpen(Id);

    public override bool IsShowNotice() => PetMgr.Instance.IsShowActPetRedPoint();

    /// <summary>Frees the entrance's template. The entrance calls this when it is destroyed.</summary>
    public void Unload()
    {
        _request?.Unload();
        _request = null;
    }

    private IEnumerator LoadEntrance()
    {
        string path = ActivityDataFactory.GetSpecialEntrancePrefabPath(this);
        yield return _request = GameAssets.LoadAsync<Template>(path);
        _request?.As<Template>()?.Instantiate<MainEntranceItem_Pet>().SetItem(this, ActivityPosition.Custom, path);
    }
}

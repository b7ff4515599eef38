namespace Tidewarden.Client;

/// <summary>A step as data, and whether the game is ready for it. The guides of today are written as routines and need none.</summary>
public sealed record GuideStepData(GuidePropertyType ProperTyType, GuideUIType UIType)
{
    public string WinName { get; init; } = "";

    public TargetConfigItem? TargetItem { get; init; }

    public GuideTargetID MaskTargetID { get; init; }

    public CameraStatus CamStatus { get; init; }

    public DialogConfigItem? DialogItem { get; init; }

    public bool NeedMask { get; init; }

    public string AudioName { get; init; } = "";

    public bool IsLeft { get; init; }

    public Vector2 StartAnchorPos { get; init; }

    public Vector2 EndAnchorPos { get; init; }

    public static GuideStepData Force_SetDialog(int dialogId, bool needMask) =>
        new(GuidePropertyType.Force, GuideUIType.Dialog) { DialogItem = GuideConfig.Instance.GetDialogConfigItem(dialogId), NeedMask = needMask };

    public static GuideStepData Force_SetFinger(GuideTargetID targetId, GuideTargetID maskTargetId, int dialogId, bool needMask)
    {
        TargetConfigItem? target = GuideConfig.Instance.GetTargetConfigItem(targetId);
        return Force_SetDialog(dialogId, needMask) with
        {
            UIType = GuideUIType.Finger, TargetItem = target, WinName = target?.TargetWin ?? "", MaskTargetID = maskTargetId,
        };
    }

    public static GuideStepData Force_SetSwipe(bool isLeft, CameraStatus camStatus, int dialogId, bool needMask) =>
        Force_SetDialog(dialogId, needMask) with { UIType = GuideUIType.Swipe, IsLeft = isLeft, CamStatus = camStatus };

    public static GuideStepData Force_SetDrag(GuideTargetID maskTargetId, Vector2 start, Vector2 end) =>
        new(GuidePropertyType.Force, GuideUIType.Drage) { MaskTargetID = maskTargetId, StartAnchorPos = start, EndAnchorPos = end, NeedMask = true };

    public static GuideStepData Optional_SetDialog(int dialogId, bool needMask) => Force_SetDialog(dialogId, needMask).Optional();

    public static GuideStepData Optional_SetFinger(GuideTargetID targetId, GuideTargetID maskTargetId, int dialogId, bool needMask) =>
        Force_SetFinger(targetId, maskTargetId, dialogId, needMask).Optional();

    public static GuideStepData Optional_SetSwipe(bool isLeft, CameraStatus camStatus, int dialogId, bool needMask) =>
        Force_SetSwipe(isLeft, camStatus, dialogId, needMask).Optional();

    public static GuideStepData Optional_SetDrag(GuideTargetID maskTargetId, Vector2 start, Vector2 end) =>
        Force_SetDrag(maskTargetId, start, end).Optional();

    public bool IsTriggerTarget() => TargetItem is null || GuideMgr.Instance.IsContainTargetKey(TargetItem.TargetID);

    public bool IsTriggerCameraStatus() => CamStatus == CameraStatus.None || CamStatus == GuideMgr.Instance.CameraStatus;

    public bool IsTriggerWinName() => WinName == GuideMgr.Instance.CurrentWinName;

    private GuideStepData Optional() => this with { ProperTyType = GuidePropertyType.Optional };
}

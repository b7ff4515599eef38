namespace Tidewarden.Client;

public enum GuideUIType { None, Finger, Dialog, Swipe, Drage }

/// <summary>One step of a guide, as the guides' file describes it. No guide of today reads the file's steps.</summary>
public sealed class GuideConfigItem
{
    public int Id { get; set; }

    public GuideID Type { get; private set; }

    public GuidePropertyType ProperType { get; set; }

    public GuideUIType UIType { get; set; }

    public string WinName { get; set; } = "";

    public TargetConfigItem? TargetItem { get; set; }

    public TargetConfigItem? MaskTargetItem { get; set; }

    public CameraStatus CamStatus { get; set; }

    public DialogConfigItem? DialogItem { get; set; }

    public bool NeedMask { get; set; } = true;

    public string AudioName { get; set; } = "";

    public bool IsLeft { get; set; }

    public Vector2 StartAnchorPos { get; set; }

    public Vector2 EndAnchorPos { get; set; }

    public string Desc { get; set; } = "";

    public bool FoldoutDetail { get; set; }

    public void SetGuideID(GuideID id) => Type = id;

    public void ParseData(JsonNode? json)
    {
        if (json is null) return;
        GuideConfig rows = GuideConfig.Instance;
        Id = json.GetInt("id");
        Type = (GuideID)json.GetInt("type");
        ProperType = (GuidePropertyType)json.GetInt("properType");
        UIType = (GuideUIType)json.GetInt("uiType");
        WinName = json.GetString("winName");
        CamStatus = (CameraStatus)json.GetInt("cameraStatus");
        TargetItem = rows.GetTargetConfigItem((GuideTargetID)json.GetInt("targetId"));
        MaskTargetItem = rows.GetTargetConfigItem((GuideTargetID)json.GetInt("maskTargetId"));
        DialogItem = rows.GetDialogConfigItem(json.GetInt("dialogId"));
        NeedMask = json.GetInt("isMask") == 1;
        AudioName = json.GetString("audioName");
        IsLeft = json.GetInt("isLeft") == 1;
        StartAnchorPos = new Vector2(json.GetFloat("startAnchorPosX"), json.GetFloat("startAnchorPosY"));
        EndAnchorPos = new Vector2(json.GetFloat("endAnchorPosX"), json.GetFloat("endAnchorPosY"));
    }

    public JsonObject ConfigToJson() => [];
}

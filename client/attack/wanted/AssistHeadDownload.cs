namespace Tidewarden.Client;

/// <summary>The heads of those who carried out a wanted order.</summary>
public sealed class AssistHeadDownload : Component
{
    [Bound] public Template assistHeadPrefab = null!;
    [Bound] public Node layout = null!;
    [Bound] public UIGroupAppear? appear;

    public void ShowHead(UIBadmanResultData.HeadData[]? headData)
    {
        foreach (Node old in layout.Children.ToArray()) old.DestroyNow();
        if (headData is null) return;
        foreach (UIBadmanResultData.HeadData head in headData)
        {
            var helper = new PlayerBaseData { StarNum = head.star };
            helper.RefreshHeadUrl(head.headUrl, head.headId);
            assistHeadPrefab.Instantiate<UIBadmanAssistHead>(layout).SetHead(helper);
        }

        appear?.SetupItems([.. layout.Children]);
        appear?.Show();
    }
}

public sealed class UIBadmanAssistHead : Component
{
    [Bound] public Text? star;
    [Bound] public HeadImage headImg = null!;

    public void SetHead(PlayerBaseData player)
    {
        star?.Value = $"{player.StarNum}";
        headImg.SetHead(player.HeadUrl);
    }
}

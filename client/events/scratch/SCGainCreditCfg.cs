namespace Tidewarden.Client;

/// <summary>Lists which results of the wheel earn credits for scratch cards. It is filled once, with what is known when it wakes.</summary>
public sealed class SCGainCreditCfg : Component
{
    [Bound] private Template _wheelEventItem = null!;
    [Bound] private Template _lineObj = null!;

    protected override void Awake()
    {
        Node? line = null;
        foreach ((string type, int count) in ScratchCardMgr.Instance.Data.eventCfg)
        {
            _wheelEventItem.Instantiate<SCEventIntroduceItem>(Node).SetItem(type, count);
            line = _lineObj.Instantiate(Node);
        }

        line?.SetActive(false);
    }
}

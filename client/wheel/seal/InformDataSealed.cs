namespace Tidewarden.Client;

public sealed class InformDataSealed : OnlineInformData
{
    public InformDataSealed(JsonNode? json) : base(HandleType.Sealed, json.GetString("name"))
    {
        Content = Language.GetText("LBSRV.TipsNew.sealed", PlaceholderName);
        SetHead(json);
    }
}

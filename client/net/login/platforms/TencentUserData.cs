namespace Tidewarden.Client;

/// <summary>The record of a QQ or WeChat sign-in.</summary>
public sealed class TencentUserData
{
    public string AccessToken = "";
    public string AccessTokenRealTime = "";
    public string PayToken = "";
    public string OpenID = "";
    public string UserID = "";
    public string Pf = "";
    public string PfKey = "";
    public string NickName = "";
    public string Gender = "";
    public string PictureLarge = "";
    public int Flag;
    public int Platform;
}

namespace Tidewarden.Client;

/// <summary>The words of a request, chosen at random among those that were written for it.</summary>
internal sealed class FacebookSocialLanguageItem
{
    public string Title { get; private set; } = "";
    public string Msg { get; private set; } = "";
    public string LinkName => Title;

    /// <summary>The keys are the other way round: "msg" holds the title, and "title" the message.</summary>
    public void SetInviteLanguage()
    {
        int n = AnyOf("FB.invite.msg");
        Title = Language.GetText($"FB.invite.msg{n}");
        Msg = Language.GetText($"FB.invite.title{n}");
    }

    public void SetQuietLanguage(ShareType type)
    {
        string stem = $"FB.quiet.{type.Name()}";
        int n = AnyOf($"{stem}.desc");
        Title = Language.GetText($"{stem}.tittle{n}");
        Msg = Language.GetText($"{stem}.desc{n}");
        if (Msg == "") Msg = Language.GetText("Login.subtitle");
    }

    private static int AnyOf(string key) => Language.GetArray(key).Length is > 0 and int count ? Chance.Show.Range(0, count) : 0;
}

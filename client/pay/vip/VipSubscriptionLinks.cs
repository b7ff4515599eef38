namespace Tidewarden.Client;

/// <summary>The links to the privacy policy and to the subscription's terms.</summary>
public sealed class VipSubscriptionLinks : Component
{
    private const string LinkColor = "#e9716d";

    [Bound] private RichText _policy = null!;
    [Bound] private RichText _renewal = null!;

    protected override void Awake()
    {
        Link(_policy, Language.GetText("UIVipSubscription_policy"), static () => DynamicConfig.GetString(DynamicConfigKeys.GamePrivacyPolicyUrl));
        Link(_renewal, Language.GetText("UIVipSubscription_renewal"), TermsAddress);
    }

    private static string TermsAddress()
    {
        DynamicConfigKeys page =
            Utils.IsAndroid ? DynamicConfigKeys.AndroidSubscriptionDescriptionUrl : DynamicConfigKeys.IosSubscriptionDescriptionUrl;
        return Global.CdnUrl + DynamicConfig.GetString(page) + "#" + LanguageController.CurrentLanguage;
    }

    private static void Link(RichText text, string words, Func<string> address)
    {
        text.Value = Utils.AddHyperLinks("subscription", words, LinkColor, LinkColor);
        text.SetListener((_, _) =>
        {
            PointerDispatch.NoteReplaced(text.Node); // a double click opens the page once
            Utils.OpenURL(address());
        });
    }
}

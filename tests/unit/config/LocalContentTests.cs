using pb;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

public sealed class LocalContentTests : ContentTest
{
    [Fact]
    public void Texts_tables_and_global_assets_are_there_without_a_server()
    {
        Assert.True(I18NManager.Instance.IsInitedSuccess);
        Assert.Equal("Guest", Language.GetText("Common.Platform.Abbreviation.Guest"));
        Assert.NotEmpty(ConfigCenterMgr.Instance.GetConfig<PlanetConfigAry>(ConfigKeys.IslandConfig)!.Ary);
        Assert.True(DynamicConfig.IsConfigBack);
        Assert.All(Enum.GetValues<PopupType>(), type => Assert.Equal(1, CurveRecord.GetPopupCurve(type).Evaluate(1)));
        Assert.NotNull(Load<Sprite>("kit/white"));
    }

    [Fact]
    public void The_settings_offer_every_language() => Assert.Equal(
        GameLanguage.All.Select(language => language.Name).Order(),
        LanguageSwitcher.Parse(DynamicConfig.GetString(DynamicConfigKeys.LanguageSwitch)).Select(choice => choice.Key).Order());

    /// <summary>In the place of a missing one, another function's picture would stay.</summary>
    [Theory]
    [InlineData("FucUnlock/RoleAssets")]
    [InlineData("Common/MainEntrance/MainEntranceItem_Unlock")]
    public void Every_function_that_opens_has_its_pictures(string template)
    {
        var table = ConfigCenterMgr.Instance.GetConfig<FunctionUnlockConfigAry>(ConfigKeys.FunctionUnlockConfig)!;
        IEnumerable<string> shown = Load<Template>(template).Values.Where(value => value.Member.Name == "name").Select(value => value.Text);
        Assert.Empty(table.Ary.Select(row => row.Id).Except(shown));
    }
}

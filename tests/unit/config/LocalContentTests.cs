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
}

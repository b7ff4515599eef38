using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

public sealed class DeepLinkTests : WorldTest
{
    [Theory]
    [InlineData("x://takebonus?code=A%20b&sign=s", "A%20b s")]
    [InlineData("x://takebonus?code=1&code=2&sign=&code=3=4?code=5", "2 ")]
    [InlineData("x://takebonus?code=1&Sign=s", "SendCodeCheckReq:Invalid param")]
    [InlineData("x://takebonus?code=1&sign=y://z", "")]
    [InlineData("takebonus?code=1&sign=s", "")]
    [InlineData("x://TakeBonus?code=1&sign=s", "")]
    [InlineData("x://localpay?iktype=mol&status=600&detail=d", "NotSufficient null")]
    [InlineData("x://localpay?iktype=MOL&status=0&detail=d", "Fail d")]
    [InlineData("x://localpay?iktype=MOL&status=0", "Fail ")]
    [InlineData("x://localpay?iktype=MOL", "Fail null")]
    [InlineData("x://localpay?iktype=other&status=600", "")]
    [InlineData("x://localpay?iktype=MOL&status=600", "", PayController.ChannelType.Google)]
    public void A_link_is_its_action(string link, string action, PayController.ChannelType paying = PayController.ChannelType.TrueWallet)
    {
        List<string> done = [];
        var web = new ScriptedTransport();
        (Web.Transport, Global.IsEnableSymCrypt) = (web, false);
        (PayController.PayingModules, PayController.PayChannel) =
            (new ReportModules(ReportPrimaryModuleID.pay), new PayBase { ChannelType = paying });
        new Listeners().On<PayController.PayResult>(EventNames.PaymentStoped, result => done.Add($"{result.type} {result.Reason ?? "null"}"));

        CoroutineProxy.Start(DeepLinkMgr.Instance.ExecDeepLink(link));
        done.AddRange(web.Requests.Select(request => Form.Decode(request.Body)).Select(form => $"{form.Text("code")} {form.Text("sign")}"));
        Assert.Equal(action, string.Join(", ", done.Concat(TakeErrors())));
    }
}

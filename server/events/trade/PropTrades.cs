namespace Tidewarden.Server;

/// <summary>The paths that all traded props share but for those that have their own.</summary>
internal sealed class PropTrades : Feature
{
    private const int Accept = 1;

    private TradeBook Book => Get<TradeBook>();

    [Path("tradeSystem/send")]
    public Reply Send(Player player, Form form)
    {
        if (Book.Prop(form.Text("modName")) is not { } prop) return Refuse(ZALT_ERR.EParamValidity);
        TradeRefusal refusal = Book.Give(prop, player, form.Int("fuid"), form.Int("param"), form, out int contribution);
        return refusal == TradeRefusal.None ? Ok().Beside("fySendAddCtb", contribution) : Refuse(TradeBook.CodeOf(prop, refusal));
    }

    [Path("tradeSystem/exchange")]
    public Reply Ask(Player player, Form form) => Book.Prop(form.Text("modName")) is { } prop
        ? TradeBook.Answer(prop, Book.Ask(prop, player, form.Int("fuid"), form.Int("srcParam"), form.Int("dstParam")))
        : Refuse(ZALT_ERR.EParamValidity);

    [Path("tradeSystem/operate")]
    public Reply Operate(Player player, Form form)
    {
        if (Book.Prop(form.Text("modName")) is not { } prop) return Refuse(ZALT_ERR.EParamValidity);
        Trade? request = Book.Find(prop, form.Int("msgID"));
        if (request?.IsBetween(player.Uid, form.Int("fuid")) == false) request = null;
        return TradeBook.Answer(prop, Book.Answer(prop, player, request, form.Int("type") == Accept));
    }
}

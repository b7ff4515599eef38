using Google.Protobuf;
using pb;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

public sealed class MessagesTests
{
    [Theory]
    [InlineData(0, "ZALT_ERR_INIT")]
    [InlineData(100018, "E_LESS_MONEY")]
    [InlineData(144031, "E_UNIONCOMP_NOT_OPEN")]
    [InlineData(155005, "E_PAY_IS_NOT_PAYMENT")]
    [InlineData(-3, "-3")]
    [InlineData(7, "7")]
    public void A_code_survives_with_or_without_a_name(int code, string name)
    {
        byte[] bytes = new RpcRspHead { Code = (ZALT_ERR)code }.ToByteArray();
        Assert.Equal(name, Messages.NameOf(Messages.Parse<RpcRspHead>(bytes).Code));
    }

    [Fact]
    public void Presence_gaps_and_packing_show_on_the_wire()
    {
        (IMessage Message, string Bytes)[] cases =
        [
            (new CSCommonRsp(), ""),
            (new CSCommonRsp { Ret = 0, Data = "" }, "08001200"),
            (new UnionCompetitionCaptainCommandReq { Command = (EnumUnionCompetitionCaptainCommand)4 }, "1004"),
            (new UnionCompetitionMemberListReq { TeamID = 7 }, "2007"),
            (new CommonRewardItem { InnerReward = { new CommonRewardItem { Num = 1 } } }, "42021001"),
            (new PlanetPriceItem { BuildingPrice = { 1, 2 } }, "10011002"),
            (new GuardCardInfoRsp { CompleteGroupList = { 1, 2 } }, "1A020102"),
            (new PetStatusRpcReq { News = { -1 } }, "08FFFFFFFFFFFFFFFFFF01"),
        ];
        Assert.All(cases, c => Assert.Equal(c.Bytes, Convert.ToHexString(c.Message.ToByteArray())));
    }

    [Fact]
    public void Unknown_fields_are_written_back()
    {
        byte[] newer = Convert.FromHexString("10053009");
        Assert.Equal(newer, Messages.Parse<CommonRewardItem>(newer).ToByteArray());
    }

    [Fact]
    public void Noise_fails_only_as_a_wire_error()
    {
        var random = new Random(1);
        int refused = 0;
        for (int i = 0; i < 3000; i++)
        {
            byte[] noise = new byte[random.Next(1, 12)];
            random.NextBytes(noise);
            Exception? failure = Record.Exception(() => Messages.Parse<MessageCenterRsp>(noise));
            if (failure == null) continue;
            Assert.IsType<WireException>(failure);
            refused++;
        }
        Assert.NotEqual(0, refused);
    }
}

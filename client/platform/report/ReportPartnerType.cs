namespace Tidewarden.Client;

/// <summary>Who took the payment.</summary>
public enum ReportPartnerType
{
    None = 0,
    VieVNP = 1,
    VieVTT = 2,
    VieZING = 3,
    VieGATE = 4,
    VieMOMO = 5,
    ThMOL = 6,
    TwPay = 7,
    ThMOLPre = 8,
    ThMOLLater = 9,
    ThTrueWallet = 10,
    OFFICLE = 3001,
}

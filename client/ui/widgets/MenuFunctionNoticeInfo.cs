using System.Globalization;

namespace Tidewarden.Client;

/// <summary>What an entry of the player's menu shows to draw the eye: a number in a red dot, a special mark, or both.</summary>
public sealed class MenuFunctionNoticeInfo(bool isShowNumNotice, string numNoticeString, bool isShowSpecialNotice)
{
    public bool isShowNumNotice = isShowNumNotice;
    public string numNoticeString = numNoticeString;
    public bool isShowSpecialNotice = isShowSpecialNotice;

    public MenuFunctionNoticeInfo(bool isShowNumNotice, int noticeNum, bool isShowSpecialNotice)
        : this(isShowNumNotice, noticeNum.ToString(CultureInfo.InvariantCulture), isShowSpecialNotice) { }

    public void Setup(bool showNotice, string noticeString, bool showSpecialNotice)
    {
        isShowNumNotice = showNotice;
        numNoticeString = noticeString;
        isShowSpecialNotice = showSpecialNotice;
    }
}

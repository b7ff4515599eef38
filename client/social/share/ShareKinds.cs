namespace Tidewarden.Client;

public enum ShareWay
{
    None,

    /// <summary>The platform's own dialog.</summary>
    Dialogue,

    /// <summary>A message of the messenger.</summary>
    ShareAll,

    /// <summary>The device's share sheet.</summary>
    ShareLocal,

    /// <summary>The first of the three that is open.</summary>
    Either,
}

public enum SocialDestination { Session = 1, Friend = 2, Space = 3, Messenger = 4, Local = 5, None = 999 }

/// <summary>Whether the player asked for a share, or was offered it.</summary>
public enum ShareOpenType { Default, Initiative, Auto }

public enum ShareActive { Invite = 1, Share = 6, CallBack = 11 }

/// <summary>How a share ended, as reports count it.</summary>
public enum SocialResult { Cancel = 1, Fail = 2, Success = 3 }

public enum ReportSocialType { None, Share, Quiet }

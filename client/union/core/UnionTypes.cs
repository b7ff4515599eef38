namespace Tidewarden.Client;

/// <summary>A smaller number is a higher position. The server and the stored chats know them by these numbers.</summary>
public enum UnionMemberType { None, Chief, Deputy, Elder, Member, Default }

/// <summary>How a union takes members.</summary>
public enum UnionApproveType { None, NeedApprove, AnyOne, NotAllow }

/// <summary>How an application ended.</summary>
public enum UnionApplyType { None, Cancel, Agree, No }

/// <summary>What waits for the player in the union.</summary>
public enum UnionRedType { DinnerReward, SystemMssage, UnionChat, ApplyMessage, TaskReward, SignReward }

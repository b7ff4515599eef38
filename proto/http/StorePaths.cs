namespace Tidewarden.Wire;

/// <summary>The store's stand-in, below the server's address. Every request names its buyer by the login's "pageTicket".</summary>
public static class StorePaths
{
    public const string Root = "store/";
    public const string Prices = Root + "prices", Buy = Root + "buy", Owned = Root + "owned", Consume = Root + "consume", Purse = Root + "purse";

    /// <summary>An iPhone's receipt carries its signature, after this.</summary>
    public const char SignatureSeparator = '|';
}

/// <summary>Why the store has not sold: the "ret" of a purchase record.</summary>
public static class StoreCodes
{
    public const int Cancelled = 2, BillingUnavailable = 3, ItemUnavailable = 4, Unreachable = 6, AlreadyOwned = 7, PurseEmpty = 8, NoRoom = 9;
}

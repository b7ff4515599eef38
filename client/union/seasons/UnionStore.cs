namespace Tidewarden.Client;

/// <summary>What contribution buys. It is not open yet.</summary>
public sealed class UnionStore;

/// <summary>The store's page.</summary>
public sealed class UnionStorePanel : TabSelectItem;

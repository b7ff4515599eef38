namespace Tidewarden.Client;

/// <summary>The feature whose props friends trade.</summary>
public enum TradeSource { None, Puzzle, VadedIvor, GuardCard, IndentMission }

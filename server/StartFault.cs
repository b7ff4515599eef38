using System.Text.Json;

namespace Tidewarden.Server;

/// <summary>Why a server cannot start, for a program that tells its player in another language and what to do.</summary>
public enum StartFault
{
    /// <summary>The message says it.</summary>
    Other,
    PortTaken,

    /// <summary>Another server has the data folder.</summary>
    FolderTaken,

    /// <summary>The system lets nobody write there.</summary>
    FolderRefused,
    DiskFull,
    SaveDamaged,

    /// <summary>A newer version of the game has written it.</summary>
    SaveNewer,
    ContentMissing,
}

public static class StartFaults
{
    private const int NoSpaceOnUnix = 28, NoSpaceOnWindows = unchecked((int)0x80070070);

    /// <summary>What a failure of the saved game comes from.</summary>
    internal static StartFault Of(Exception failure) => failure switch
    {
        DatabaseException database => database.Fault,
        JsonException => StartFault.SaveDamaged,
        IOException { HResult: NoSpaceOnUnix or NoSpaceOnWindows } => StartFault.DiskFull,
        IOException or UnauthorizedAccessException => StartFault.FolderRefused,
        _ => StartFault.Other,
    };

    /// <summary>In one line, with what to do about it.</summary>
    public static ServerStartException Explain(string folder, Exception failure)
    {
        StartFault fault = Of(failure);
        return new ServerStartException(fault switch
        {
            StartFault.FolderTaken => $"Another server is using {folder}.",
            StartFault.FolderRefused => $"Nothing can be written to {folder}: {failure.Message}",
            StartFault.DiskFull => $"The disk of {folder} is full. The saved game is safe: make room and start again.",
            StartFault.SaveDamaged => $"The saved game in {folder} is damaged: move that folder away to begin anew.",
            _ => $"Cannot use the saved game in {folder}: {failure.Message}",
        }, failure) { Fault = fault };
    }
}

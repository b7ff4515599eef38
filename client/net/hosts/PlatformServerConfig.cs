namespace Tidewarden.Client;

/// <summary>
/// The hosts of one product. The test host is the server that the program was started with. Nobody runs the others yet: their names
/// are reserved ones, for whoever publishes the game to replace.
/// </summary>
public abstract class PlatformServerConfig
{
    protected int _currentHostIndex;

    public virtual string WgHost => GameClient.ServerAddress != "" ? GameClient.ServerAddress : $"http://127.0.0.1:{ServerDefaults.Port}";
    public virtual string PreHost => "";
    public abstract string ProductionHost { get; }
    public abstract string CgiPath { get; }
    public virtual int OptionalHostCount => 1;

    public virtual bool IsProductionHost(string host) => host == ProductionHost;

    public void MoveHostIndex() => _currentHostIndex = (_currentHostIndex + 1) % OptionalHostCount;
}

public sealed class PlatformServerConfig_Tidewarden : PlatformServerConfig
{
    public const string BaseHostConfig = "tidewarden.example";
    public const string ProductionHostConfig = "game." + BaseHostConfig;

    private readonly string[] _productionHostList = [ProductionHostConfig, "game2." + BaseHostConfig, "game3." + BaseHostConfig];

    public override string PreHost => "pre." + BaseHostConfig;
    public override string ProductionHost => _productionHostList[_currentHostIndex];
    public override string CgiPath => ServerDefaults.CgiPath;
    public override int OptionalHostCount => _productionHostList.Length;

    public override bool IsProductionHost(string host) => _productionHostList.Contains(host);
}

public sealed class PlatformServerConfig_Brackenhold : PlatformServerConfig
{
    public const string BaseHostConfig = "brackenhold.example";
    public const string ProductionHostConfig = "game." + BaseHostConfig;

    public override string ProductionHost => ProductionHostConfig;
    public override string CgiPath => "brackenhold/m/";
}

namespace Tidewarden.Client;

/// <summary>One entry of a language's resource list.</summary>
internal sealed class I18NResConf
{
    public string name { get; private set; } = "";
    public string resourcePath { get; private set; } = "";
    public string unpackerType { get; private set; } = "";

    public void Set(string propertyName, string value)
    {
        switch (propertyName)
        {
            case nameof(name):
                name = value;
                break;
            case nameof(resourcePath):
                resourcePath = value;
                break;
            case nameof(unpackerType):
                unpackerType = value;
                break;
        }
    }

    public override string ToString() => $"name={name}, resourcePath={resourcePath}, unpackerType={unpackerType}";
}

/// <summary>Where a language's resource list is.</summary>
internal sealed record I18NLocalizeLanguageConfig(string Name, string RetrieverType, string ResourcePath)
{
    public static I18NLocalizeLanguageConfig? CopyFromProtobuf(pb.I18NLocalConfig? config) =>
        config is null ? null : new(config.Name, config.RetrieverType, config.ResourcePath);
}

namespace Tidewarden.Client;

/// <summary>How the binding of a union to a group of the social platform has ended.</summary>
public sealed class GroupResult
{
    public int Flag;
    public int status;
    public string openIdList = "";
    public string relation = "";

    public bool IsSucc { get; set; }

    public string? GroupId { get; set; }
}

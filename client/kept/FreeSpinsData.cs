namespace Tidewarden.Client;

/// <summary>One friend's exchange of free spins. Assigning <see cref="get"/> or <see cref="send"/>, whatever the value, uses it up.</summary>
public sealed class FreeSpinsData
{
    public Action? OnGetSpins, OnSendSpins;
    public int uid, cur_pic, cur_flag;
    public string name = "", fbpic = "", platformUid = "";
    public bool isGot;

    private int _get, _send;

    /// <summary>1 while a spin waits.</summary>
    public int get
    {
        get => _get;
        set
        {
            if (_get == 1) OnGetSpins?.Invoke();
            _get = 0;
            isGot = true;
        }
    }

    /// <summary>1 while one can be sent.</summary>
    public int send
    {
        get => _send;
        set
        {
            if (_send == 1) OnSendSpins?.Invoke();
            _send = 0;
        }
    }

    public void Parse(JsonNode? json)
    {
        uid = json.GetInt("uid");
        cur_pic = json.GetInt("cur_pic");
        cur_flag = json.GetInt("cur_flag");
        name = json.GetString("name");
        fbpic = json.GetString("fbpic");
        platformUid = json.GetString("siteuid");
        _get = json.GetInt("get");
        _send = json.GetInt("send");
        isGot = false;
    }

    public void CleanEvent() => OnGetSpins = OnSendSpins = null;
}

namespace Tidewarden.Client;

/// <summary>A burst for a pet's new level, which shakes the camera. It plays once, and then removes itself.</summary>
public sealed class WheelRewardEffect : Component
{
    private GameAssetRequest? _request;
    private Node? _effect;

    /// <summary>A routine: loads the burst.</summary>
    public IEnumerator Initialize()
    {
        if (_request is not null) yield break;
        yield return _request = GameAssets.LoadAsync<Template>("Wheel/WheelReward");
        _effect = _request.As<Template>()?.Instantiate(Node, active: false);
    }

    public void Play(int petId)
    {
        _effect?.SetActive(true);
        AudioPlayer.Play(petId == PetID.shark ? "WheelRewardShark.mp3" : "WheelReward.mp3");
        if (Global.Camera is { } camera) Run(camera.Shake(3));
        After(10, Destroy);
    }

    protected override void OnDestroy()
    {
        _effect.Alive()?.Destroy();
        _request?.Unload();
    }
}

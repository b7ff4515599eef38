namespace Tidewarden.Client;

/// <summary>The burst around a shown pet that has gained a level.</summary>
public sealed class PetLvUpEffect : Component
{
    private const float Seconds = 2.4f;

    [Bound] private Node _mainEffect = null!;

    public void Show(Vector3 position, int petId, Action finishCallBack) => Run(Play(position, petId, finishCallBack));

    public void BreakOff()
    {
        StopRoutines();
        Node.Destroy();
    }

    protected override void Awake() => Node.SetParent(PetMgr.Instance?.Root);

    private IEnumerator Play(Vector3 position, int petId, Action finishCallBack)
    {
        AudioPlayer.Play("PetLvUp.mp3");
        _mainEffect.Position = position;
        _mainEffect.SetActive(true);
        if (PetMgr.Instance?.CheckID(petId) == true)
            EventCenter.Invoke(EventNames.PetRawImg, Utils.Hash("id", petId, "click", true));
        yield return Wait.Seconds(Seconds);
        finishCallBack();
        Node.Destroy();
    }
}

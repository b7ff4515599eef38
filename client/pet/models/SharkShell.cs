namespace Tidewarden.Client;

/// <summary>The shark in an attack: it takes the shell's place in the cannon.</summary>
public sealed class SharkShell : PetModel
{
    /// <summary>The shark's mesh is modelled that much too small.</summary>
    private const float MeshScale = 220;

    [Bound] private Mesh _mesh = null!;
    [Bound] private Texture? _mainTexture;

    public override IEnumerator UseSkill(Hashtable? ht, Action[] actNodeCallback)
    {
        AttackActionMgr.Instance.ReplaceShellWithPet(_mesh, _mainTexture, MeshScale);
        AudioPlayer.Play("PetSharkSkill.mp3");
        AttackSelect.Change2GoldBubble();
        yield return LoadExtraModel();
    }

    public override IEnumerator ShowTime()
    {
        yield break;
    }

    protected override void Awake()
    {
        id = PetID.shark;
        Node.SetActive(false);
    }
}

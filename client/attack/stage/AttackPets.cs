namespace Tidewarden.Client;

/// <summary>The pets' parts in a shot: the turtle that catches it, the eel that takes its place and the starfish that mends after it.</summary>
internal sealed class AttackPets(AttackActionMgr stage)
{
    private const float TurtleDelay = 0.7f, TurtleEffectSeconds = 2, EelAimsAbove = 0.2f;

    /// <summary>On the beach at the right, seen from the island.</summary>
    private static readonly Vector3 StarfishPlace = new(5, 4, -8);

    public PetModel? TurtleModel => field = field.Alive() ?? PetMgr.Instance.GetModel(PetID.turtle)?.Instantiate<PetModel>(stage.Node, active: false);

    public Node? TurtleEffectGO => field = field.Alive() ?? PetMgr.Instance.GetEffect(PetID.turtle)?.Instantiate(stage.Node, active: false);

    public IEnumerator PreLoadTurtle()
    {
        yield return null;
        if (stage.Round.attackResultData is not { IsTurtleDefend: true }) yield break;
        _ = TurtleModel;
        yield return null;
        _ = TurtleEffectGO;
    }

    public void ShowTurtleSkill()
    {
        if (TurtleModel is not { } turtle) return;
        turtle.Node.SetActive(true);
        float delay = UISkillSelector.IsUsingPet(PetID.electricEel) ? 0 : TurtleDelay;
        stage.Run(turtle.UseSkill(new Hashtable { ["delay"] = delay }, []));
    }

    public void PlayTurtleEffect()
    {
        TurtleEffectGO?.SetActive(true);
        TurtleEffectGO?.Destroy(TurtleEffectSeconds);
    }

    public IEnumerator ShootElectricEel()
    {
        AttackResultData result = stage.Result;
        GameAssetRequest request = stage.RequestBomb();
        Vector3 goal = stage.Goal + Vector3.UnitY * (result.IsTurtleDefend ? 0 : EelAimsAbove);
        Node? bomb = null;
        bool hasHit = false;
        try
        {
            if (UISkillSelector.PetModel is { } eel)
            {
                var arguments = new Hashtable { ["pos"] = stage.Node.ToWorld(goal) };
                yield return stage.Run(eel.UseSkill(arguments, [Approach, MeetShield, MeetTurtle, Hit]));
            }

            if (!hasHit) Hit();
            while (bomb.Alive() is { Active: true }) yield return null;
        }
        finally
        {
            bomb.Alive()?.Destroy();
            request.Unload();
        }

        void Approach() => stage.Run(Global.Camera!.Play(CameraStatus.AttackTarget));

        void MeetShield()
        {
            if (result.IsNormalShieldDefend || result.IsMiniShieldDefend) stage.Run(stage.ShowShield(goal, 0));
        }

        void MeetTurtle()
        {
            if (result.IsTurtleDefend) PlayTurtleEffect();
        }

        void Hit()
        {
            hasHit = true;
            stage.Shake();
            if (request.IsDone) bomb = stage.InstantiateAndSetBomb(request);
            if (!result.IsTurtleDefend)
                stage.Run(stage.Island.CreatBuilding(result.goalBuildingIndex, destroyOld: true));
            stage.Round.Run(stage.Round.ShowAttackResult());
        }
    }

    public void Repair(AttackResultData result)
    {
        if (result is not { isRepair: true, repairInfo: { } repair }) return;
        if (PetMgr.Instance.GetModel(PetID.starFish)?.Instantiate<PetModel>() is { } starfish)
        {
            List<StarFishRepair> repairs = [repair];
            Vector3 place = stage.Node.ToWorld(StarfishPlace);
            var arguments = new Hashtable { ["modelPos"] = place, ["repairList"] = repairs, ["island"] = stage.Island };
            stage.Run(starfish.UseSkill(arguments, []));
        }

        result.GoalBuilding.hp = repair.HpTo;
    }
}

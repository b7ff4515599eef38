namespace Tidewarden.Client;

/// <summary>A pet's figure in a round.</summary>
public abstract class PetModel : Component
{
    public int id;

    /// <summary>A routine: the skill, which calls the steps in their order at its key moments.</summary>
    public abstract IEnumerator UseSkill(Hashtable? ht, Action[] actNodeCallback);

    /// <summary>A routine: the pet appears.</summary>
    public abstract IEnumerator ShowTime();

    public virtual void PlaySwimMotion()
    {
    }

    public void PlayIdleMotion()
    {
    }

    /// <summary>A routine: loads what <see cref="ShowExtraReward"/> shows.</summary>
    public IEnumerator LoadExtraModel()
    {
        yield break;
    }

    /// <summary>A routine.</summary>
    public IEnumerator ShowExtraReward(Node? parent)
    {
        yield break;
    }
}

/// <summary>Adds coins to a raid.</summary>
public abstract class GoldFish : PetModel
{
    public abstract void Move2StealTargetPos();

    /// <summary>A routine.</summary>
    public abstract IEnumerator DripCoins();
}

/// <summary>Finds the cash king.</summary>
public abstract class Octopus : PetModel
{
    /// <summary>A routine.</summary>
    public abstract IEnumerator OnSelected();
}

/// <summary>Catches a shell.</summary>
public abstract class Turtle : PetModel
{
    /// <summary>Where it does so, seen from the island: above the front beach.</summary>
    public static readonly Vector3 AttackPosition = new(0, 5, -6);
}

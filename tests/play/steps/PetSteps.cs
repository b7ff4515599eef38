using Tidewarden.Client;

namespace Tidewarden.Play;

public static class PetSteps
{
    /// <summary>Where on the screen the pet beside the wheel is; null without one.</summary>
    public static Vector2? Entrance =>
        Global.MainScene.GetBelow<MainEntranceItem_Pet>() is { Node.ActiveInTree: true } pet && pet.Node.GetBelow<Button3D>() is { } button
            ? Global.Camera!.GetCamera(GameCamera.Wheel).WorldToScreen(button.Node.Position).AsVector2()
            : null;

    [Step("load-pets", "the client asks for its list of pets, and has the answer")]
    public static PlaySession LoadPets(this PlaySession play)
    {
        PetMgr.Instance.LoadDatas();
        return play.Until(() => !PetMgr.Instance.IsLoading, () => "the list of pets has not come");
    }

    [Step("click-pet", "clicks the pet beside the wheel")]
    public static PlaySession ClickPet(this PlaySession play)
    {
        play.Until(() => Entrance is not null, () => "there is no pet beside the wheel");
        return play.ClickAt(Entrance!.Value.X, Entrance.Value.Y);
    }

    [Step("call-pet", "presses the pet of this id in a round's selector")]
    public static PlaySession CallPet(this PlaySession play, int id) =>
        play.ExpectChoice().Until(() => UISkillSelector.GetOptionByID(id) is not null, () => $"pet {id} is not offered").Seconds(0.5)
            .Click($"UI_SkillSelector/UI_SkillPet[{UISkillSelector.GetOptionByID(id)!.SiblingIndex}]");

    [Step("close-pet-gain", "confirms the notices that hold back the window of a pet's experience, and closes it")]
    public static PlaySession ClosePetGain(this PlaySession play)
    {
        play.Until(() => !UIInform.HideLast() && UIManager.Instance.IsWinOpened(WinID.UIPetGainExp), () => "no pet has learnt anything")
            .ExpectWindow(WinID.UIPetGainExp);
        UIManager.Instance.CloseWin(WinID.UIPetGainExp);
        return play.Until(() => !UIManager.Instance.IsWinOpened(WinID.UIPetGainExp), () => "the window stays").Frames(2);
    }

    [Step("expect-pets", "mana, level and experience of every pet, and the stars, are those that the server has")]
    public static PlaySession ExpectPets(this PlaySession play)
    {
        static string Known() =>
            string.Join(", ", PetMgr.Instance.GetAllIDs().Select(PetMgr.Instance.GetData).Select(pet => (pet.Id, pet.Mp, pet.Level, pet.ExpValue)));

        long stars = long.Parse(play.Server.Control.Run("get star"));
        play.Until(() => Global.userData.Star.Value == stars, () => $"the client has {Global.userData.Star.Value} stars, the server {stars}");
        string before = Known();
        return play.LoadPets().Until(() => Known() == before, () => $"the client had {before}, the server has {Known()}", 0);
    }
}

using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>What comes from the content host while something is on the screen.</summary>
public static class AssetSteps
{
    [Step("language", "switches the language, as the settings do, without the login that follows there")]
    public static PlaySession SwitchLanguage(this PlaySession play, string name)
    {
        LanguageController.Switch(name);
        return play.Until(() => I18NManager.Instance.IsInitedSuccess, () => $"{name} has not loaded");
    }

    [Step("skin", "the key of the node's SkinUI gets this archive, which arrives in the background and is put on")]
    public static PlaySession Skin(this PlaySession play, string path, string archive)
    {
        SkinUI skin = NodeSearch.Find(path)?.Get<SkinUI>() ?? throw new PlayFailure($"there is no SkinUI at {path}");
        Global.gameStatus = GameStatus.Playing;
        SkinUIMgr.Instance.SetActSkinNameCfg(skin.skinKey, archive);
        SkinUIMgr.Instance.PreDownloadSkinBundle(skin.skinKey);
        play.ExpectEvent(EventNames.SkinUIDownloadComplete);
        skin.SetupSkin();
        return play;
    }

    [Step("photograph", "every image called Head at or below the node shows the published picture of this key, as a head picture")]
    public static PlaySession Photograph(this PlaySession play, string path, string key)
    {
        Node branch = NodeSearch.Find(path) ?? throw new PlayFailure($"there is no {path}");
        List<Image> waiting = branch.AllBelow<Image>().FindAll(image => image.Node.Name == "Head");
        HashSet<Texture> fetched = [];
        foreach (Image head in waiting.ToArray())
        {
            HeadImageDownload.Instance.GetImageFromUrl(Utils.GetCdnImageUrlByI18N(key, ""), dontCache: false, onDownload: null, texture =>
            {
                head.Sprite = new Sprite(texture);
                fetched.Add(texture);
                waiting.Remove(head);
            });
        }
        play.Until(() => waiting.Count == 0, () => $"{waiting.Count} heads still wait");
        return fetched.Count == 1 ? play : throw new PlayFailure($"the picture was loaded {fetched.Count} times");
    }
}

namespace Tidewarden.Client;

/// <summary>A gain that rises and fades: the text of the child "Value".</summary>
public sealed class RisingTextItem : Component
{
    [Bound] public float riseTime = 0.2f;
    [Bound] public float risePosY = 50;
    [Bound] public Color moneyColor = Color.Bytes(255, 232, 59);
    [Bound] public Color propertyColor = Color.Bytes(131, 255, 122);

    public void Show(RewardDetailData reward, Action? onTweenDone = null) =>
        Show($"+{reward.minNum}", reward.PropertyKey == PropertyNames.Money ? moneyColor : propertyColor, onTweenDone);

    /// <summary>A rise that is still under way ends first, with its callback.</summary>
    public void Show(string text, Color textColor, Action? onTweenDone = null)
    {
        var label = Node.Require<Text>("Value");
        Tween.CompleteAll(label.Node);
        Tween.StopAll(label);
        label.Value = text;
        label.Color = textColor.WithAlpha(1);
        label.Node.LocalPosition = Vector3.Zero;
        label.FadeTo(0.01f, riseTime);
        label.Node.MoveLocalYTo(risePosY, riseTime).OnComplete(onTweenDone);
    }
}

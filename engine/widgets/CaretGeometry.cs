namespace Tidewarden.Engine;

/// <summary>Between places in a text's string and points in its node.</summary>
internal static class CaretGeometry
{
    /// <summary>The line, of no width, in front of a character.</summary>
    public static Box CaretAt(this Text text, int index)
    {
        ReadOnlySpan<Box> boxes = text.CharacterBoxes;
        index = Math.Min(index, boxes.Length - 1);
        while (index < boxes.Length - 1 && boxes[index].Height == 0) index++;
        return boxes[index] with { Width = 0 };
    }

    /// <summary>The nearest place for a caret in the nearest line.</summary>
    public static int IndexAt(this Text text, Vector2 point)
    {
        ReadOnlySpan<Box> boxes = text.CharacterBoxes;
        int best = 0;
        var nearest = (Line: float.MaxValue, Across: float.MaxValue);
        for (int i = 0; i < boxes.Length; i++)
        {
            if (boxes[i].Height == 0) continue;
            var distance = (Math.Abs(boxes[i].Center.Y - point.Y), Math.Abs(boxes[i].Left - point.X));
            if (distance.CompareTo(nearest) < 0)
            {
                best = i;
                nearest = distance;
            }
        }
        return best;
    }
}

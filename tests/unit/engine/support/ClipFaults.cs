namespace Tidewarden.UnitTests;

/// <summary>Finds, without playing anything, the tracks and events of a branch's clips that lead nowhere.</summary>
public static class ClipFaults
{
    public static IEnumerable<string> Below(Node root) =>
        from node in root.Branch()
        from clip in node.Components.SelectMany(ClipsOf)
        from fault in Of(clip, node)
        select fault;

    private static IEnumerable<Clip> ClipsOf(Component component) => component switch
    {
        ClipPlayer player => player.Clips.Prepend(player.Clip).OfType<Clip>(),
        Animator { Graph: { } graph } => graph.States.Select(state => state.Clip),
        _ => [],
    };

    private static IEnumerable<string> Of(Clip clip, Node node)
    {
        foreach (ClipTrack track in clip.Tracks.Where(track => Channel.Find(node, track, clip.Assets) is null))
            yield return $"{track.Place}: below {node.Name} there is no '{track.Path}' with '{track.Channel}'";
        foreach (MotionEvent what in clip.Events.Where(what => !ClipEventCall.HasReceiver(node, what)))
            yield return $"{what.Place}: no component of {node.Name} takes the event {what.Name}";
        foreach (string picture in clip.Uses.Where(picture => clip.Assets?.Find<Sprite>(picture) is null))
            yield return $"{clip.Name}: there is no picture \"{picture}\"";
    }
}

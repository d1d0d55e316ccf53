namespace Groundwork;

/// <summary>Plays all clips of a figure one after another after a delay, and repeats the last one.</summary>
public sealed class FigureClipSequence : Component
{
    public Figure Figure = null!;
    public float Delay;
    public float FigureScale = 1;

    protected override void OnCreate() => PlayAllClipsAndRepeatLast().FireAndForget();

    private async Task PlayAllClipsAndRepeatLast()
    {
        string[] clips = [.. Figure.Data?.ClipsByName.Keys.AsEnumerable() ?? []];
        if (clips.Length == 0)
            return;
        Figure.Node.SetScale(0);
        await Async.Delay(Delay, DestroyToken);
        Figure.Node.SetScale(FigureScale);
        Figure.PlayClip(clips[0], loop: clips.Length == 1);
        for (int i = 1; i < clips.Length; i++)
            Figure.QueueClip(clips[i], loop: i == clips.Length - 1);
    }
}

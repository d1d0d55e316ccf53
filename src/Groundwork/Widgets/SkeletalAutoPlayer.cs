namespace Groundwork;

/// <summary>After a delay, plays all clips of a figure one after another and loops the last.</summary>
public sealed class SkeletalAutoPlayer : Component
{
    public Figure SkeletalAnim = null!;
    public float Delay;
    public float DefaultScale = 1;

    protected override void OnCreate() => Play().Forget();

    private async Task Play()
    {
        string[] clips = [.. SkeletalAnim.Data?.Clips.Keys.AsEnumerable() ?? []];
        if (clips.Length == 0)
            return;
        SkeletalAnim.Node.SetScale(0);
        await Async.Delay(Delay, Life);
        SkeletalAnim.Node.SetScale(DefaultScale);
        SkeletalAnim.Play(clips[0], loop: clips.Length == 1);
        for (int i = 1; i < clips.Length; i++)
            SkeletalAnim.Queue(clips[i], loop: i == clips.Length - 1);
    }
}

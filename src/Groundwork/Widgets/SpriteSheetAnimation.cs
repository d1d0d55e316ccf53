namespace Groundwork;

/// <summary>An endless animation that shows the groups "1", "2" and so on of a drawing in turn.</summary>
public sealed class SpriteSheetAnimation : Component
{
    private const float FramesPerSecond = 18;

    public string SheetName = "";
    public int FrameCount = 1;

    public void StartAnimation()
    {
        var picture = Node.GetComponent<Picture>()!;
        var frames = Enumerable.Range(1, FrameCount).Select(frame => Sprite.Get($"{SheetName}#{frame}")).ToList();
        var turn = Tween.AnimateProgress(
            FrameCount / FramesPerSecond,
            t => picture.Sprite = frames[Math.Min((int)(t * FrameCount), FrameCount - 1)],
            Node
        );
        turn.SetEase(Ease.Linear).SetLoops(-1);
    }
}

namespace Groundwork;

/// <summary>Shows the groups "1", "2" and so on of a drawing in turn, over and over.</summary>
public sealed class SpriteSheetAnimation : Component
{
    private const float FramesPerSecond = 18;

    public string Sheet = "";
    public int Frames = 1;

    public void StartAnimation()
    {
        var picture = Node.Get<Picture>()!;
        var frames = Enumerable.Range(1, Frames).Select(frame => Sprite.Get($"{Sheet}#{frame}")).ToList();
        var turn = Tween.Progress(Frames / FramesPerSecond, t => picture.Sprite = frames[Math.Min((int)(t * Frames), Frames - 1)], Node);
        turn.With(Ease.Linear).Loops(-1);
    }
}

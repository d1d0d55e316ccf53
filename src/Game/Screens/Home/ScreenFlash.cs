namespace RibbonRoom;

/// <summary>Fades the home screen to white and back, to hide a change of the scene.</summary>
public sealed class ScreenFlash : Component
{
    public Picture WhitePicture = null!;
    public AnimationPreset FlashAnimation = null!;

    /// <summary>Plays the flash with the input blocked.</summary>
    /// <param name="onScreenWhite">Called while the screen is white.</param>
    public Task Play(Action onScreenWhite)
    {
        var inputBlock = InputBlocker.Block(this);
        WhitePicture.Alpha = 0;
        Node.SetActive(true);
        Tween.CallAfter(FlashAnimation.AnimationItems["fadein"].Duration, onScreenWhite, Node);
        return FlashAnimation
            .StartAnimation(Node, fadeComponent: null, WhitePicture)
            .OnComplete(() => Node.SetActive(false))
            .OnKill(inputBlock.Dispose)
            .WaitForEnd(DestroyToken);
    }
}

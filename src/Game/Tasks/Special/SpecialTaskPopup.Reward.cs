/*
 * Plays the reward part of the popup: the dim and the panel fade in, the card's box flies to the
 * place of RewardBox, and opening it pours out the rewards. BringBox ends with the first prompt
 * and OpenBox with the second; both switch the tap button on through Prompt. The rewards come from
 * _paid and the box's picture from _chapter, so both must be set before these steps run.
 */
namespace RibbonRoom;

public partial class SpecialTaskPopup
{
    private const float DimSeconds = 0.2f;
    private const float BoxFlightSeconds = 0.6f;

    /// <summary>The popup's own dim, since it has to lift while the popup is still open.</summary>
    public Picture Dim = null!;
    public Group FinishedPanel = null!;
    public RibbonView Header = null!;
    public Picture FlyingBox = null!;
    public Figure RewardBox = null!;
    public Node Rays = null!;
    public Node ConfettiHolder = null!;
    public Node MovingAnimationParent = null!;
    public Label TapText = null!;
    public Button TapButton = null!;

    public override bool UseBackground() => false;

    public override bool FillsScreen => true;

    /// <summary>Once the dim has lifted, nothing is left to leave.</summary>
    public override bool HasFarewell => Dim.Alpha > 0;

    public override Sequence GetOpeningAnimation()
    {
        Node.SetScale(1);
        StoryPanel.Node.SetScale(0);
        // The current alpha is the target of the fade, so it is read before the next line zeroes
        // it.
        float dim = Dim.Alpha;
        Dim.Alpha = FinishedPanel.Alpha = 0;
        return AnimationLoop
            .Named("PopupOpen")
            .StartAnim(StoryPanel.Node)
            .Insert(0, Dim.Fade(dim, DimSeconds))
            .Insert(0, FinishedPanel.Fade(1, DimSeconds));
    }

    /// <summary>The card's reward box flies into the popup, which has to be open.</summary>
    public void TakeBox(Node box) => WithInputBlocked(BringBox(box)).Forget();

    private async Task BringBox(Node from)
    {
        var start = from.WorldRect;
        Node.SetScale(1);
        var box = FlyingBox.Node;
        FlyingBox.Sprite = Sprite.Get(_chapter.UI.RewardImage);
        box.SetActive(true);
        // The box starts at the size of the card's picture: 90 wide against a box of 180 gives a
        // scale of 0.5, which the flight then brings up to 1.
        box.SetScale(start.Width / box.WorldRect.Width);
        box.WorldPosition = start.Center;
        await Tween
            .Sequence(box)
            .Append(box.Move(RewardBox.Node.WorldPosition, BoxFlightSeconds).With(Ease.InOutCubic))
            .Join(box.ScaleTo(1, BoxFlightSeconds).With(Ease.InQuad))
            .Wait(Life);
        // The flat picture gives way to the animated figure at the spot where it landed.
        box.SetActive(false);
        RewardBox.Node.SetActive(true);
        RewardBox.Play("IDLE", loop: true);
        Header.Initialize(Localizer.Text("key_special_task_completed"));
        Header.PlayAnimationImmediate();
        Prompt("key_tap_to_open");
    }

    /// <summary>The next tap is taken only when the rewards have been made, so that a hasty player loses no flight.</summary>
    private async Task OpenBox()
    {
        TapButton.Node.SetActive(false);
        RewardBox.Play("OPEN");
        SoundRaiser.Raise(SoundController.Sounds.ChestOpen);
        await Async.Delay(0.2f, Life);
        Rays.SetActive(true);
        Rays.SetScale(0);
        _ = Rays.ScaleTo(1, 0.5f).With(Ease.OutCubic);
        Effects.Play("ConfettiRain", ConfettiHolder.WorldRect.Center, ConfettiHolder);
        Effects.Play("ChestLight", RewardBox.Node.WorldPosition, ConfettiHolder);
        Flights.SetAnimationArea(MovingAnimationParent);
        Flights.PourOut(_paid, RewardBox.Node.AnchoredPosition);
        // With the 0.2 seconds above, the second prompt comes about 0.7 seconds after the box
        // starts to open, as the rays reach full size.
        await Async.Delay(0.5f, Life);
        Prompt("key_taptocontinue");
    }

    private void Prompt(string key)
    {
        TapText.Key = key;
        TapButton.Node.SetActive(true);
    }
}

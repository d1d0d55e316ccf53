namespace RibbonRoom;

// How she falls asleep, flies, and wakes up.
public sealed partial class GalacticDreamMainPopup
{
    public Vector2 BubblePlace = new(0, 190);

    public float BubbleSize = 860,
        GrowSeconds = 1.4f,
        SinkSeconds = 3.2f,
        /// <summary>How far above its own end the sky is shown in the bubble, which hangs below the middle of what she dreams of.</summary>
        AboveTheEnd = 470;

    /// <summary>Her bedroom at night. The dream is a bubble over the bed, and in it the gown at the end of the galaxy.</summary>
    private void ShowBedroom()
    {
        SetBubble(BubbleSize);
        BubbleRim.SetActive(true);
        SetView(1);
        Sky.Sleeper.Node.AnchoredPosition = new Vector2(0, Node.Size.Y / 2) + BubblePlace;
        Sky.Sleeper.Bubble.SetActive(false);
        // On her way down, the stations would pass over her face.
        Sky.Sleeper.Node.MoveToFront();
        Scroll.Enabled = false;
    }

    /// <summary>The bubble swells until the dream is all there is, and it sinks past all stations down to the roofs, where she sets out.</summary>
    private async Task FirstSessionAnimation()
    {
        using (ScreenInput.Hold(this))
        {
            Speech.SetActive(false);
            await Async.Delay(PauseSeconds, Life);
            SoundRaiser.Raise(SoundController.Sounds.BoardItemBubblePop);
            var centre = Sky.Sleeper.Node.AnchoredPosition;
            _ = BubbleRim.ScaleTo(1.5f, 0.4f).With(Ease.InQuad).OnComplete(() => BubbleRim.SetActive(false));
            await Tween.Value(BubbleSize, 2 * Node.Size.Y, GrowSeconds, SetBubble, Node).With(Ease.InQuad).Wait(Life);
            SetBubble(0);
            Sky.Sleeper.Bubble.SetActive(true);
            Sky.Sleeper.Bubble.SetScale(1.7f);
            _ = Sky.Sleeper.Bubble.ScaleTo(1, 0.6f).With(Ease.OutBack);
            var home = Sky.StartPoint;
            await Tween
                .Value(
                    0,
                    1,
                    SinkSeconds,
                    share =>
                    {
                        SetView(1 - share);
                        Sky.Sleeper.Node.AnchoredPosition = Vector2.Lerp(centre, home, share);
                    },
                    Node
                )
                .With(Ease.InOutSine)
                .Wait(Life);
            Sky.Stations.MoveToFront();
            Scroll.Enabled = true;
        }
        _isAsleep = false;
        SetPlayText();
        InformationText.Text = Handler.Text("key_main_popup_sentence");
        Speech.SetActive(true);
        Speech.SetScale(0);
        _ = Speech.ScaleTo(1, 0.3f).With(Ease.OutBack);
        if (!IsTutorial)
            Dream.FirstSessionCycleComplete();
    }

    protected override Task Move(Travel flight) => Sky.Fly(Dream, flight, () => Scroll.FocusOnItem(Sky.Sleeper.Node));

    /// <summary>Stars that she had not tapped yet carry her on.</summary>
    protected override Travel MoveOnAtTheEnd() => Dream.FlyLeftovers();

    protected override void ShowFarewell(string text)
    {
        InformationText.Text = text;
        if (Handler.IsAllRewardsClaimed())
            Sky.Sleeper.DressUp();
        _ = AnimationLoop.Named("Punch").StartAnim(Speech);
    }

    /// <param name="height">0 at the roofs, 1 at the end of the galaxy.</param>
    private void SetView(float height)
    {
        Sky.Pieces.AnchoredPosition = Sky.Stations.AnchoredPosition = new(0, -height * (Sky.Node.Size.Y - Node.Size.Y + AboveTheEnd));
        MoveBackdrop(height);
    }

    /// <param name="size">The bubble's, or 0 for all of the screen.</param>
    private void SetBubble(float size)
    {
        var isOpen = size <= 0;
        BubbleMask.Radius = isOpen ? 0 : size / 2;
        (Bubble.Size, Bubble.Position) = isOpen ? (Node.Size, Vector2.Zero) : (new(size), BubblePlace);
        // The sky stands still behind its window.
        Space.Position = -Bubble.Position;
    }
}

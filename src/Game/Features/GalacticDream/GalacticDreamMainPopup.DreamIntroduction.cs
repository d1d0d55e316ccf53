namespace RibbonRoom;

// The introduction: the heroine sleeps, and her dream grows until it fills the screen.
public sealed partial class GalacticDreamMainPopup
{
    public Vector2 DreamBubblePosition = new(0, 190);

    public float DreamBubbleSize = 860,
        DreamBubbleGrowSeconds = 1.4f,
        HeroineDescentSeconds = 3.2f,
        /// <summary>The distance from the top of the screen to the sky in the dream bubble.</summary>
        SkyDistanceFromScreenTop = 470;

    /// <summary>Shows the bedroom at night, with a dream bubble over the bed.</summary>
    private void ShowBedroom()
    {
        SetDreamBubbleSize(DreamBubbleSize);
        DreamBubbleRim.SetActive(true);
        ScrollSkyToHeightFraction(1);
        Sky.SleepingHeroine.Node.AnchoredPosition = new Vector2(0, Node.Size.Y / 2) + DreamBubblePosition;
        Sky.SleepingHeroine.DreamBubble.SetActive(false);
        // The stations must not cover the heroine on her way down.
        Sky.SleepingHeroine.Node.MoveToFront();
        SkyScrollView.Enabled = false;
    }

    /// <summary>Grows the bubble until the dream fills the screen, and then moves down to the roofs, where the heroine starts.</summary>
    private async Task PlayIntroductionAnimation()
    {
        using (InputBlocker.Block(this))
        {
            SpeechBubble.SetActive(false);
            await Async.Delay(PauseSecondsBeforeAndAfterJourney, DestroyToken);
            SoundEffects.Play(SoundController.Sounds.BoardItemBubblePop);
            var bubbleCenter = Sky.SleepingHeroine.Node.AnchoredPosition;
            await GrowDreamBubbleOverScreen();
            ShowSmallDreamBubble();
            await PlayHeroineDescentAnimation(bubbleCenter, Sky.HeroineStartPosition);
            Sky.StationsParent.MoveToFront();
            SkyScrollView.Enabled = true;
        }
        _isIntroductionPlaying = false;
        UpdatePlayButtonText();
        InformationText.Text = Handler.GetEventText("key_main_popup_sentence");
        GalacticDreamStationView.PlayPopInAnimation(SpeechBubble);
        if (!IsOpenedForTutorial)
            GalacticDreamHandler.MarkIntroductionAsSeen();
    }

    private async Task GrowDreamBubbleOverScreen()
    {
        _ = DreamBubbleRim.ScaleTo(1.5f, 0.4f).SetEase(Ease.InQuad).OnComplete(() => DreamBubbleRim.SetActive(false));
        await Tween
            .AnimateValue(DreamBubbleSize, 2 * Node.Size.Y, DreamBubbleGrowSeconds, SetDreamBubbleSize, Node)
            .SetEase(Ease.InQuad)
            .WaitForEnd(DestroyToken);
        SetDreamBubbleSize(0);
    }

    private void ShowSmallDreamBubble()
    {
        Sky.SleepingHeroine.DreamBubble.SetActive(true);
        Sky.SleepingHeroine.DreamBubble.SetScale(1.7f);
        _ = Sky.SleepingHeroine.DreamBubble.ScaleTo(1, 0.6f).SetEase(Ease.OutBack);
    }

    private Task PlayHeroineDescentAnimation(Vector2 heroineStart, Vector2 heroineEnd)
    {
        return Tween.AnimateValue(0, 1, HeroineDescentSeconds, Descend, Node).SetEase(Ease.InOutSine).WaitForEnd(DestroyToken);

        void Descend(float fraction)
        {
            ScrollSkyToHeightFraction(1 - fraction);
            Sky.SleepingHeroine.Node.AnchoredPosition = Vector2.Lerp(heroineStart, heroineEnd, fraction);
        }
    }

    /// <param name="skyFraction">0 at the roofs, 1 at the end of the galaxy.</param>
    private void ScrollSkyToHeightFraction(float skyFraction)
    {
        var maxOffset = Sky.Node.Size.Y - Node.Size.Y + SkyDistanceFromScreenTop;
        Sky.SkyPiecesParent.AnchoredPosition = new(0, -skyFraction * maxOffset);
        Sky.StationsParent.AnchoredPosition = Sky.SkyPiecesParent.AnchoredPosition;
        ScrollBackdropToHeightFraction(skyFraction);
    }

    /// <param name="size">The size of the bubble, or 0 to fill the screen.</param>
    private void SetDreamBubbleSize(float size)
    {
        var fillsScreen = size <= 0;
        DreamBubbleMask.Radius = fillsScreen ? 0 : size / 2;
        DreamBubble.Size = fillsScreen ? Node.Size : new(size);
        DreamBubble.Position = fillsScreen ? Vector2.Zero : DreamBubblePosition;
        // Keeps the sky in place while the bubble moves.
        SkyAndBackdropLayer.Position = -DreamBubble.Position;
    }

    private void ShowIntroduction()
    {
        ShowBedroom();
        if (!IsOpenedForTutorial)
            RunOrClose(PlayIntroductionAnimation());
    }

    /// <summary>
    /// The introduction is marked as seen only when the popup closes. If the game is closed during the tutorial, the tutorial therefore
    /// starts again with the introduction.
    /// </summary>
    public override void OnPopupClosed()
    {
        base.OnPopupClosed();
        if (IsOpenedForTutorial && !_isIntroductionPlaying)
            GalacticDreamHandler.MarkIntroductionAsSeen();
    }
}

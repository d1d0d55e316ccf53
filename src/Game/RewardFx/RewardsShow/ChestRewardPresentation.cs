/*
 * Runs a reward presentation in two stages around the popup's chest figure. The base class calls
 * PlayFirstStep during its opening animation, with the input blocked; it brings in the chest and
 * ends with the prompt to open it. The popup passes the first click to OnTapped, which opens the
 * chest, shows the rewards and then lets them float.
 */
namespace RibbonRoom;

/// <summary>A reward presentation with a chest, which appears, waits for a click, and opens.</summary>
public class ChestRewardPresentation(RewardPresentationPopup view, RewardPresentationRequest request)
    : RewardPresentationBase(view, request)
{
    private const float ChestJumpSeconds = 0.55f;

    protected Figure ChestFigure => Popup.ChestFigure;

    public override async Task OnTapped()
    {
        await RunWithInputBlocked(async () =>
        {
            Popup.TapToOpenText.Node.SetActive(false);
            ChestFigure.PlayClip("OPEN");
            PlayChestOpeningEffects();
            DisplayChestRewards();
            await WaitForSeconds(0.1f);
            ShowTapPrompt(Popup.TapToContinueText);
            await WaitForSeconds(0.4f);
        });
        // Clicks work again during this pause, and the next one can already close the popup.
        // FloatRewardsUpAndDown does nothing if IsFinished has been set by then.
        await WaitForSeconds(1.5f);
        await FloatRewardsUpAndDown();
    }

    protected override async Task PlayFirstStep()
    {
        PlayRibbonAnimation();
        if (Options.ChestArtName is { } figure)
            ChestFigure.Data = FigureData.Get(figure);
        if (Options.ChestSkinName is { } skin)
            ChestFigure.Skin = skin;
        ChestFigure.Node.SetActive(true);
        SoundEffects.Play(SoundController.Sounds.ChestAppearance);
        if (Options.ChestStartPosition is { } from)
            await PlayChestJump(from);
        else
        {
            ChestFigure.PlayClip("UP");
            ChestFigure.QueueClip("IDLE", loop: true);
            await WaitForSeconds(0.5f);
        }
        ShowTapPrompt(Popup.TapToOpenText);
    }

    private Task PlayChestJump(Vector2 startPosition)
    {
        ChestFigure.PlayClip("IDLE", loop: true);
        // The resting position and scale have to be read before the next lines overwrite them,
        // because both animations end there. A chest of scale 1 starts at 0.3 and grows back to 1.
        var (place, size) = (ChestFigure.Node.WorldPosition, ChestFigure.Node.Scale);
        ChestFigure.Node.WorldPosition = startPosition;
        ChestFigure.Node.Scale = size * 0.3f;
        // Not awaited, because it takes as long as the jump, whose end the caller waits for.
        _ = ChestFigure.Node.ScaleTo(size, ChestJumpSeconds).SetEase(Ease.OutBack);
        return ChestFigure.Node.Jump(place, 1.2f, 1, ChestJumpSeconds).WaitForEnd(Popup.DestroyToken);
    }

    protected virtual void DisplayChestRewards() => DisplayRewards(ChestFigure.Node.AnchoredPosition);

    /// <summary>Plays the light and confetti of the opening chest.</summary>
    protected void PlayChestOpeningEffects()
    {
        SoundEffects.Play(SoundController.Sounds.ChestOpen);
        PlayLightAndConfetti(ChestFigure.Node.AnchoredPosition.Y);
        VisualEffects.Play("ChestLight", ChestFigure.Node.WorldPosition, Popup.ConfettiParent);
    }
}

/*
 * Drives a rewards show in two stages that share the popup's chest figure. PlayFirstStep brings in
 * the chest, either by a jump from ChestStartPosition or with the clip UP, and ends with the
 * prompt to open it. OnTapped hides that prompt, opens the chest and releases the rewards, so it
 * relies on the first step having run. Subclasses can change how the rewards appear by overriding
 * DisplayChestRewards.
 */
namespace RibbonRoom;

/// <summary>A rewards show with a chest, which appears, waits for a click, and opens.</summary>
public class ChestRewardsShow(RewardsShowPopup view, RewardsShowRequest request) : RewardsShowBase(view, request)
{
    private const float JumpSeconds = 0.55f;

    protected Figure Chest => Popup.ChestFigure;

    public override async Task OnTapped()
    {
        await RunWithInputBlocked(async () =>
        {
            Popup.TapToOpenText.Node.SetActive(false);
            Chest.PlayClip("OPEN");
            PlayChestBurst();
            DisplayChestRewards();
            // The prompt follows 0.1 seconds after the rewards, and the wait after it stretches
            // the blocked step to about 0.5 seconds.
            await Wait(0.1f);
            ShowTapPrompt(Popup.TapToContinueText);
            await Wait(0.4f);
        });
        await Wait(1.5f);
        await StartFloatingRewards();
    }

    protected override async Task PlayFirstStep()
    {
        PlayRibbonAnimation();
        // If the figure name or the skin is null, the chest keeps what it already has.
        if (Options.ChestFigureName is { } figure)
            Chest.Data = FigureData.Get(figure);
        if (Options.ChestFigureSkin is { } skin)
            Chest.Skin = skin;
        Chest.Node.SetActive(true);
        SoundEffects.Play(SoundController.Sounds.ChestAppearance);
        if (Options.ChestStartPosition is { } from)
            await PlayChestJump(from);
        else
        {
            Chest.PlayClip("UP");
            Chest.QueueClip("IDLE", loop: true);
            await Wait(0.5f);
        }
        ShowTapPrompt(Popup.TapToOpenText);
    }

    /// <summary>
    /// The returned task ends with the jump, so the prompt to open the chest waits for the landing.
    /// </summary>
    private Task PlayChestJump(Vector2 startPosition)
    {
        Chest.PlayClip("IDLE", loop: true);
        var (place, size) = (Chest.Node.WorldPosition, Chest.Node.Scale);
        Chest.Node.WorldPosition = startPosition;
        Chest.Node.Scale = size * 0.3f;
        _ = Chest.Node.ScaleTo(size, JumpSeconds).SetEase(Ease.OutBack);
        return Chest.Node.Jump(place, 1.2f, 1, JumpSeconds).WaitForEnd(Popup.DestroyToken);
    }

    protected virtual void DisplayChestRewards() => DisplayRewards(Chest.Node.AnchoredPosition);

    /// <summary>Plays the light and confetti of the opening chest.</summary>
    protected void PlayChestBurst()
    {
        SoundEffects.Play(SoundController.Sounds.ChestOpen);
        // The light takes just the chest's height, whereas the effect below is placed by world
        // position.
        PlayLightAndConfetti(Chest.Node.AnchoredPosition.Y);
        VisualEffects.Play("ChestLight", Chest.Node.WorldPosition, Popup.ConfettiParent);
    }
}

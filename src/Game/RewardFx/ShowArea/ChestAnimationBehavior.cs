/*
 * Plays a reward show around one chest in two steps. The base's Open runs the first with input
 * held: the chest jumps in or plays UP, then the tap text appears. PlaySecondTapAnimation holds
 * input itself while the chest opens and the rewards pour out, then sets them floating.
 */
namespace RibbonRoom;

/// <summary>A show with a chest that comes up, waits for a tap, and opens.</summary>
public class ChestAnimationBehavior(RewardsShowAreaPopup view, ShowRequest request) : MainRewardsShowAreaAnimationBase(view, request)
{
    private const float JumpSeconds = 0.55f;

    protected Figure Chest => View.MainAnimation;

    public override async Task PlaySecondTapAnimation()
    {
        await WithInputHeld(async () =>
        {
            View.TapText.Node.SetActive(false);
            Chest.Play("OPEN");
            Burst();
            PourRewards();
            await Wait(0.1f);
            Prompt(View.ContinueText);
            await Wait(0.4f);
        });
        // The hold has ended, so the button works during this wait. If Close runs meanwhile,
        // IsFinished makes the next call return before anything floats.
        await Wait(1.5f);
        await ActivateAfterArrivalAnimation();
    }

    protected override async Task PlayFirstTapAnimation()
    {
        PlayHeader();
        if (Look.Figure is { } figure)
            Chest.Data = FigureData.Get(figure);
        if (Look.Skin is { } skin)
            Chest.Skin = skin;
        Chest.Node.SetActive(true);
        SoundRaiser.Raise(SoundController.Sounds.ChestAppearance);
        if (Look.From is { } from)
            await JumpIn(from);
        else
        {
            Chest.Play("UP");
            Chest.Queue("IDLE", loop: true);
            await Wait(0.5f);
        }
        Prompt(View.TapText);
    }

    private Task JumpIn(Vector2 from)
    {
        Chest.Play("IDLE", loop: true);
        // Place and size must be read before the lines below overwrite them, because they are
        // where the jump lands and the scale it grows back to from 30 percent.
        var (place, size) = (Chest.Node.WorldPosition, Chest.Node.Scale);
        Chest.Node.WorldPosition = from;
        Chest.Node.Scale = size * 0.3f;
        _ = Chest.Node.ScaleTo(size, JumpSeconds).With(Ease.OutBack);
        return Chest.Node.Jump(place, 1.2f, 1, JumpSeconds).Wait(View.Life);
    }

    protected virtual void PourRewards() => CreateEpisodeRewards(Chest.Node.AnchoredPosition);

    /// <summary>Light and confetti break out of the opening chest.</summary>
    protected void Burst()
    {
        SoundRaiser.Raise(SoundController.Sounds.ChestOpen);
        Celebrate(Chest.Node.AnchoredPosition.Y);
        Effects.Play("ChestLight", Chest.Node.WorldPosition, View.ConfettiHolder);
    }
}

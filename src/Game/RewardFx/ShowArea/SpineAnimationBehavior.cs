/*
 * Plays the chest's part of a show in two steps: it rises and idles under a tap prompt, then
 * opens, throws light and confetti and pours out the rewards. Both steps work on the view's
 * MainAnimation figure, and subclasses can replace how the rewards come out.
 */
namespace VevazAzovaz.RewardFx;

/// <summary>A show with a chest that comes up, waits for a tap, and opens.</summary>
public class SpineAnimationBehavior(RewardsShowAreaView view, RuntimeData request) : MainRewardsShowAreaAnimationBase(view, request)
{
    protected Figure Chest => View.MainAnimation;

    public override async Task PlaySecondTapAnimation()
    {
        // Input is held for the 0.1 and 0.4 second waits, so a quick extra tap cannot cut into the
        // opening. The arrival animation follows 1.5 seconds after that, with input free again.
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
        Chest.Play("UP");
        // Queued behind UP, so the loop starts only once the chest has risen.
        Chest.Queue("IDLE", loop: true);
        SoundHapticRaiser.Raise(SoundController.Sounds.ChestAppearance);
        await Wait(0.5f);
        Prompt(View.TapText);
    }

    protected virtual void PourRewards() => CreateEpisodeRewards(Chest.Node.AnchoredPosition);

    /// <summary>Light and confetti break out of the opening chest.</summary>
    protected void Burst()
    {
        SoundHapticRaiser.Raise(SoundController.Sounds.ChestOpen);
        Celebrate(Chest.Node.AnchoredPosition.Y);
        Effects.Play("ChestLight", Chest.Node.WorldPosition, View.ConfettiHolder);
    }
}

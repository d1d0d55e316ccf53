/*
 * Plays the level-up show entirely within the opening step, which the base's Open runs with input
 * held, so the chest needs no tap. The texts are filled first, then the chest clip's signal
 * triggers the burst, and the level panel, rewards and continue prompt follow in turn.
 */
namespace RibbonRoom;

/// <summary>The level-up show: the chest drops in and bursts by itself, the new level appears, then the rewards.</summary>
public sealed class LevelUpAnimationBehavior(RewardsShowAreaPopup view, ShowRequest request, LevelUpShowOptions look)
    : ChestAnimationBehavior(view, request)
{
    private const int OpenAnimationIndex = 0,
        BurstEvent = 1;
    private const float LongestWaitForBurst = 3;

    protected override async Task PlayFirstTapAnimation()
    {
        // Shows the level being reached: completing level 4 displays 5.
        View.LevelText.Text = $"{look.CompletedLevel + 1}";
        View.LevelUpText.Text = look.Headline;
        View.RewardsText.Text = Prizes.Count > 0 ? look.Subtitle : "";
        if (look.Chest.IsEvent)
        {
            View.ShowBoardEventLevel(look);
            View.JumpStarIn(look);
        }

        bool burst = false;
        Chest.Node.SetActive(true);
        // Once set, the flag stays set whatever signals follow. The wait below is limited to 3
        // seconds in case the clip never signals.
        Chest.Play(Chest.Data!.Clips.Keys.ElementAt(OpenAnimationIndex)).Signalled += signal => burst |= signal == BurstEvent;
        await Async.Until(() => burst, LongestWaitForBurst, View.Life);
        Burst();

        var panel = View.LevelUpCanvasGroup;
        panel.Node.SetActive(true);
        await View.LevelUpAnim.StartAnim(panel.Node, panel).Wait(View.Life);
        View.JumpingStar.Node.SetActive(false);
        Effects.Play("StarShower", View.LevelText.Node.WorldPosition, View.ConfettiHolder);
        CreateEpisodeRewards(Chest.Node.AnchoredPosition);
        await Wait(0.6f);
        Prompt(View.ContinueText);
        await Wait(0.6f);
    }
}

using Tests.RecurringEventsTests;

namespace Tests.HatTrickTests;

/// <summary>A game on the last day of the event Hat Trick, in which the player spends wands to find a bunny in one of several hats.</summary>
public sealed class HatTrickGame(bool lessons = false)
    : EnergyEventGame("HatTrick", FeatureIDs.HatTrick, (int)TutorialStepId.HatTrick, secondsLater: 0, lessons)
{
    public HatTrickHandler HatTrick => Master.MasterFeatureHandler.GetHandlerEvenIfUninitialized<HatTrickHandler>(FeatureIDs.HatTrick)!;

    public int WandCount => HatTrick.GetEventCurrencyAmount();

    /// <summary>Opens hats until the bunny is found and its rewards are shown.</summary>
    public void FindBunny()
    {
        var (level, round) = (HatTrick.Step, HatTrick.GetCompletedCycleCount());
        for (var hats = 0; (level, round) == (HatTrick.Step, HatTrick.GetCompletedCycleCount()); hats++)
        {
            Assert.InRange(hats, 0, 40);
            RunUntil(() => AcceptsInput);
            // The bunny may be in the last hat, for which the wands may not be enough.
            if (WandCount == 0)
                GiveCurrency(1);
            Tap("HatTrickHatView/ClickButton");
            RunFor(0.1f);
        }
        RunUntil(() => AcceptsInput);
        RunFor(1);
    }

    public void CloseRewardPanel()
    {
        Tap("HatTrickRewardPanel/ContinueButton");
        RunFor(0.2f);
        RunUntil(() => AcceptsInput);
        RunFor(1);
    }
}

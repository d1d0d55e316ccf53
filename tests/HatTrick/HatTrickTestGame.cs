/*
 * Plays the event through its buttons, waiting for input to be accepted between steps, while the
 * handler is read to see the progress.
 */
using Tests.RecurringEventsTests;

namespace Tests.HatTrickTests;

/// <summary>A game on the last day of the event Hat Trick.</summary>
public sealed class HatTrickTestGame(bool hasTutorials = false)
    : EventPopupTestGame("HatTrick", FeatureIDs.HatTrick, (int)TutorialStepId.HatTrick, secondsUntilEvent: 0, hasTutorials)
{
    /// <summary>
    /// Looked up on each access, so no old handler is kept after a restart.
    /// </summary>
    public HatTrickHandler HatTrickHandler => GameRoot.FeatureManager.FindRecurringEvent<HatTrickHandler>(FeatureIDs.HatTrick)!;

    public int StickCount => HatTrickHandler.GetEventCurrencyAmount();

    public void OpenHatsUntilBunnyIsFound()
    {
        // The level alone is not enough: the bunny of the last level also changes the round count.
        var (level, round) = (HatTrickHandler.Progress.CurrentStepNumber, HatTrickHandler.CountCompletedRoundsOfAllLevels());
        for (
            var hats = 0;
            (level, round) == (HatTrickHandler.Progress.CurrentStepNumber, HatTrickHandler.CountCompletedRoundsOfAllLevels());
            hats++
        )
        {
            // Stops an endless loop if the bunny never appears.
            Assert.InRange(hats, 0, 40);
            RunUntil(() => AcceptsInput);
            // The sticks may not be enough for the last hat.
            if (StickCount == 0)
                GiveEventCurrency(1);
            Tap("HatTrickHatView/HatButton");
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

using Tests.RecurringEventsTests;

namespace Tests.HatTrickTests;

/// <summary>The last day of Hat Trick.</summary>
public sealed class HatShow(bool lessons = false) : EnergyEventPlay("HatTrick", FeatureIDs.HatTrick, 136, 0, lessons)
{
    public HatTrickHandler Trick => Master.MasterFeatureHandler.GetHandlerWithoutCheck<HatTrickHandler>(FeatureIDs.HatTrick)!;

    public int Sticks => Trick.GetEventCurrencyAmount();

    /// <summary>Opens hats until the bunny is found; its panel is open then.</summary>
    public void FindBunny()
    {
        var (level, round) = (Trick.Step, Trick.GetCycleCount());
        for (var hats = 0; (level, round) == (Trick.Step, Trick.GetCycleCount()); hats++)
        {
            Assert.InRange(hats, 0, 40);
            StepUntil(() => TakesInput);
            if (Sticks == 0) // she may sit under the last hat
                GiveCurrency(1);
            Tap("HatTrickHatContainer/ClickButton");
            Step(0.1f);
        }
        StepUntil(() => TakesInput);
        Step(1);
    }

    public void Continue()
    {
        Tap("HatTrickPrizePanel/ContinueButton");
        Step(0.2f);
        StepUntil(() => TakesInput);
        Step(1);
    }
}

using Tests.RecurringEventsTests;

namespace Tests.HatTrickTests;

/// <summary>The last day of Hat Trick.</summary>
public sealed class HatShow(bool lessons = false) : EnergyEventPlay("HatTrick", FeatureIDs.HatTrick, 136, 0, lessons)
{
    public HatTrickHandler Trick => Master.MasterFeatureHandler.GetHandlerEvenIfUninitialized<HatTrickHandler>(FeatureIDs.HatTrick)!;

    public int Sticks => Trick.GetEventCurrencyAmount();

    /// <summary>Opens hats until the bunny is found; its panel is open then.</summary>
    public void FindBunny()
    {
        var (level, round) = (Trick.Step, Trick.GetCycleCount());
        for (var hats = 0; (level, round) == (Trick.Step, Trick.GetCycleCount()); hats++)
        {
            Assert.InRange(hats, 0, 40);
            RunUntil(() => AcceptsInput);
            if (Sticks == 0) // she may sit under the last hat
                GiveCurrency(1);
            Tap("HatTrickHatView/ClickButton");
            RunFor(0.1f);
        }
        RunUntil(() => AcceptsInput);
        RunFor(1);
    }

    public void Continue()
    {
        Tap("HatTrickRewardPanel/ContinueButton");
        RunFor(0.2f);
        RunUntil(() => AcceptsInput);
        RunFor(1);
    }
}

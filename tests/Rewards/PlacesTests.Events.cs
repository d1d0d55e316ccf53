using VevazAzovaz.RecurringEvents;
using VevazAzovaz.RecurringEvents.RaceEvent;

namespace Tests.RewardsTests;

public sealed partial class PlacesTests
{
    private Place EventsStep(int id)
    {
        var turn = Live.Features!.GetHandler<RecurringEventHandlerBase>(id)!;
        var step = turn.CurrentRewardData!;
        return new(
            prizes =>
            {
                step.Items = Items(prizes, (set, level, amount) => new ItemReward
                    {
                        SetId = set,
                        Level = level,
                        Quantity = amount,
                    });
                step.Boosters = Boosters(prizes, (id, amount) =>
                    new VevazAzovaz.RecurringEvents.BoosterReward { Id = id, Quantity = amount }
                );
                step.Collectables = Currencies(prizes, (id, amount) => new CollectableReward { Id = id, Quantity = amount });
                step.EventCurrencyReward = null;
                return Unless(step, prizes);
            },
            () => turn.ShowGenericPopup(false, userClicked: true),
            () => In(PlaceOfStep(turn)),
            () => step.Pay("test")
        );
    }

    private static Node? PlaceOfStep(RecurringEventHandlerBase turn) =>
        PopupManager.GetLastActivePopup<RecurringEventPopupBase>() switch
        {
            RushMapPopup map => map.StepRewards.Node,
            HatTrickMainPopup stage => stage.BunnyRewards.Node,
            GuessWhoMainPopup scene => scene.ChestRewards.Node,
            RaceMainPopup race => race.Node.GetInChildren<RaceChest>()!.Rewards.Node,
            { } popup => popup.Node.GetAllInChildren<GalacticDreamStation>().Find(station => station.ProgressArea.Active)?.Rewards.Node
                ?? popup.Node.GetAllInChildren<RecurringEventTrackStep>().ElementAtOrDefault(turn.Step - 1)?.Rewards.Node,
            _ => null,
        };
}

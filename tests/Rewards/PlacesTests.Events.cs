/*
 * Describes the places in recurring events where prizes appear, each as a Place made of functions
 * that run in order: write the prizes into the configuration, open the popup, read the prizes
 * shown and take them. The writer returns null when the place cannot hold the prize. Popups are
 * looked up inside the functions, because they exist only after the opening step.
 */
namespace Tests.RewardsTests;

public sealed partial class PlacesTests
{
    /// <summary>
    /// The current step is fetched once, when the place is built, so writing and paying work on the
    /// same object.
    /// </summary>
    private static Place EventsStep(RecurringEventHandlerBase turn)
    {
        var step = turn.CurrentRewardData!;
        return new(prizes => Write(step, prizes), () => turn.ShowGenericPopup(), () => In(PlaceOfStep(turn)), () => step.Pay("test"));
    }

    private static Place HatsGrandPrize(HatTrickHandler trick) =>
        new(
            prizes => Write(trick.TopPrize!, prizes),
            () => trick.ShowGenericPopup(),
            () => In(Top<HatTrickMainPopup>().Node.GetInChildren<HatTrickLevelBarInfoController>()!.GrandPrizeRewards.Node),
            () => trick.TopPrize!.Pay("test")
        );

    /// <summary>Its pictures rise out of the hat and are gone within seconds.</summary>
    private Place HatsSidePrize(HatTrickHandler trick)
    {
        var config = RemoteFeatures.All.OfType<RemoteFeature<HatTrickConfigItem>>().Single().Value.ExtraConfig;
        config.RewardProbabilityConfigList = [new() { Level = 1, RewardProbabilities = [new() { TapNumber = 1, SideReward = 1 }, new()] }];
        // Taking the prize fills this list and reading returns it, since the pictures are gone by
        // the time they are compared.
        List<RewardEntry> seen = [];
        return new(
            prizes =>
            {
                // The prizes go into a temporary step first, so that the shared writer can be
                // used, and their lists are then handed to the side reward.
                RecurringRewardData side = new();
                Write(side, prizes);
                trick.Rewards[0].SupRewards =
                [
                    new()
                    {
                        Items = side.Items,
                        Boosters = side.Boosters,
                        Collectables = side.Collectables,
                    },
                ];
                // The side reward is examined and not the temporary step, so a kind that was not
                // copied is noticed.
                return Unless(trick.Rewards[0].SupRewards[0], prizes);
            },
            () =>
            {
                // Each opening starts with no hat picked and with event currency added for the
                // tap.
                trick.HatTrickExtraEntity.PickedHats.Clear();
                _game.CallCheat("AddEventCurrency", $"eventID={trick.ID}", "amount=1");
                trick.ShowGenericPopup();
            },
            () => seen,
            () =>
            {
                _game.Tap("HatTrickHatContainer/ClickButton");
                // The frames run until the game takes input again, and the fullest picture of the
                // stage is kept. If 1, 2, 1 and 0 prizes are seen in turn, the result has 2.
                for (seen = []; !_game.TakesInput; _game.Frames())
                    if (In(Top<HatTrickMainPopup>().Node, inDepth: false).ToList() is var risen && risen.Count > seen.Count)
                        seen = risen;
            }
        )
        {
            IsShownAfter = true,
        };
    }

    /// <summary>The event's own energy is not the player's.</summary>
    private Place GardensHamper()
    {
        var (events, player) = (CurrentGame.Features!.BoardWeekHandler, Player);
        var hamper = events.GetOpenOffer()!;
        // Returning null marks energy and items as prizes that this offer does not carry.
        return new(
            prizes => prizes.Any(prize => prize.Id == 61 || prize.Kind == GameRewardType.Item) ? null : Write(hamper, prizes),
            () =>
            {
                // The list of bought packages is emptied so that an earlier purchase does not
                // count against this opening.
                CurrentGame.ShownBoard!.EventEntity!.PurchasedPackages = [];
                BoardWeekOfferPopup.TryOpen(isUserClick: true);
            },
            () => In(Top<BoardWeekOfferPopup>()?.BundleView.Rewards),
            () =>
            {
                // The purchase is carried out only if the offer really opened.
                if (Top<BoardWeekOfferPopup>() != null)
                    PurchaseGrant.UpdateEntitiesAfterPurchaseSuccess(hamper, PendingPurchase.Write(hamper, click: default), player);
            }
        );
    }

    private static IReward? Write(RecurringRewardData step, RewardEntry[] prizes)
    {
        step.Items = Items(prizes, (set, level, amount) => new ItemReward
            {
                SetId = set,
                Level = level,
                Quantity = amount,
            });
        step.Boosters = Boosters(prizes, (id, amount) => new BoosterReward { Id = id, Quantity = amount });
        step.Collectables = Currencies(prizes, (id, amount) => new CollectableReward { Id = id, Quantity = amount });
        // A leftover event currency would count as a part of the step, so it is removed before the
        // check for an empty one.
        step.EventCurrencyReward = null;
        return Unless(step, prizes);
    }

    /// <summary>
    /// The popups named first keep the prizes in a member of their own, so they must come before
    /// the general case. That one tries an active station and then the track, where step 1 is
    /// element 0. A step outside the track gives null.
    /// </summary>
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

namespace Tests.RewardsTests;

public sealed partial class PlacesTests
{
    private static Place EventsStep(RecurringEventHandlerBase turn)
    {
        var step = turn.CurrentRewardData!;
        return new(prizes => Write(step, prizes), () => turn.OpenPopup(), () => In(PlaceOfStep(turn)), () => step.GrantReward("test"));
    }

    private static Place HatsGrandPrize(HatTrickHandler trick) =>
        new(
            prizes => Write(trick.TopReward!, prizes),
            () => trick.OpenPopup(),
            () => In(Top<HatTrickMainPopup>().Node.GetComponentInChildren<HatTrickLevelBar>()!.GrandPrizeRewards.Node),
            () => trick.TopReward!.GrantReward("test")
        );

    /// <summary>Its pictures rise out of the hat and are gone within seconds.</summary>
    private Place HatsSidePrize(HatTrickHandler trick)
    {
        var config = RemoteFeatures.All.OfType<RemoteFeature<HatTrickConfigItem>>().Single().Value.ExtraConfig;
        config.RewardProbabilityConfigList = [new() { Level = 1, RewardProbabilities = [new() { TapNumber = 1, SideReward = 1 }, new()] }];
        List<RewardEntry> seen = [];
        return new(
            prizes =>
            {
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
                return Unless(trick.Rewards[0].SupRewards[0], prizes);
            },
            () =>
            {
                trick.HatTrickExtraEntity.PickedHats.Clear();
                _game.CallCheat("AddEventCurrency", $"eventID={trick.ID}", "amount=1");
                trick.OpenPopup();
            },
            () => seen,
            () =>
            {
                _game.Tap("HatTrickHatView/ClickButton");
                for (seen = []; !_game.AcceptsInput; _game.RunFrames())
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
        var hamper = events.FindAvailableOffer()!;
        return new(
            prizes => prizes.Any(prize => prize.Id == 61 || prize.Kind == GameRewardType.Item) ? null : Write(hamper, prizes),
            () =>
            {
                CurrentGame.ShownBoard!.EventEntity!.PurchasedPackages = [];
                BoardWeekOfferPopup.TryOpen(isUserClick: true);
            },
            () => In(Top<BoardWeekOfferPopup>()?.BundleView.RewardsParent),
            () =>
            {
                if (Top<BoardWeekOfferPopup>() != null)
                    PurchaseGranter.GrantPackage(hamper, PendingPurchase.CreatePendingPurchase(hamper, click: default), player);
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
        step.EventCurrencyReward = null;
        return Unless(step, prizes);
    }

    private static Node? PlaceOfStep(RecurringEventHandlerBase turn) =>
        PopupManager.FindTopLayerPopup<RecurringEventPopupBase>() switch
        {
            RushMapPopup map => map.StepRewardsLayout.Node,
            HatTrickMainPopup stage => stage.BunnyRewards.Node,
            GuessWhoMainPopup scene => scene.ChestRewards.Node,
            RaceMainPopup race => race.Node.GetComponentInChildren<RaceChest>()!.RewardsLayout.Node,
            { } popup => popup
                .Node.GetComponentsInChildren<GalacticDreamStation>()
                .Find(station => station.ProgressArea.Active)
                ?.RewardRow.Node
                ?? popup.Node.GetComponentsInChildren<RecurringEventTrackStep>().ElementAtOrDefault(turn.Step - 1)?.RewardsLayout.Node,
            _ => null,
        };
}

/*
 * Builds the reward places of the timed events: the current step of an event, the top and side
 * rewards of the hat trick, and the offer of a board week. Each factory captures a handler or an
 * offer and returns delegates that write the config, open the popup, read the shown rewards and
 * claim them. AssertRewardsAreShownAndGranted calls these in that order for one reward set after
 * another on the same captured objects, so each write must replace what the previous set left
 * behind.
 */
namespace Tests.RewardsTests;

public sealed partial class RewardPlacesTests
{
    /// <summary>
    /// The step data is read once, so writing and claiming use the same object in every round. The
    /// claim grants this data directly, without earning event progress first.
    /// </summary>
    private static RewardPlace CreateEventStepPlace(RecurringEventHandlerBase handler)
    {
        var step = handler.CurrentRewardData!;
        return new(
            rewards => WriteRewards(step, rewards),
            () => handler.OpenPopup(),
            () => GetRewardsShownInNode(FindRewardsNodeOfStep(handler)),
            () => step.GrantReward("test")
        );
    }

    private static RewardPlace CreateHatTrickTopRewardPlace(HatTrickHandler hatTrick) =>
        new(
            rewards => WriteRewards(hatTrick.TopReward!, rewards),
            () => hatTrick.OpenPopup(),
            () =>
                GetRewardsShownInNode(
                    GetOpenPopup<HatTrickMainPopup>().Node.GetComponentInChildren<HatTrickLevelBar>()!.GrandPrizeRewards.Node
                ),
            () => hatTrick.TopReward!.GrantReward("test")
        );

    /// <summary>The pictures of these rewards are visible only for seconds, while they rise out of the hat.</summary>
    private RewardPlace CreateHatTrickSideRewardPlace(HatTrickHandler hatTrick)
    {
        // Single throws unless exactly one feature carries this type of config.
        var config = RemoteFeatures.AllFeatures.OfType<RemoteFeature<HatTrickConfigItem>>().Single().Value.ExtraConfig;
        config.RewardProbabilityConfigList = [new() { Level = 1, RewardProbabilities = [new() { TapNumber = 1, SideReward = 1 }, new()] }];
        // Shared by the last two delegates: the claim collects the pictures here, and the test
        // reads them afterwards because AreShownAfterClaim is set.
        List<RewardEntry> seen = [];
        return new(
            rewards =>
            {
                // A temporary step converts the rewards, and its lists then move into the side
                // reward. The support check runs on that entry, because it is the one the game
                // will read.
                RecurringRewardData side = new();
                WriteRewards(side, rewards);
                hatTrick.Rewards[0].SupRewards =
                [
                    new()
                    {
                        Items = side.Items,
                        Boosters = side.Boosters,
                        Collectables = side.Collectables,
                    },
                ];
                return GetConfigIfRewardIsSupported(hatTrick.Rewards[0].SupRewards[0], rewards);
            },
            () =>
            {
                // The previous round has picked a hat, so the picks are cleared and one unit of
                // event currency is added before the next tap.
                hatTrick.HatTrickExtraEntity.PickedHats.Clear();
                _game.CallCheat("AddEventCurrency", $"eventID={hatTrick.ID}", "amount=1");
                hatTrick.OpenPopup();
            },
            () => seen,
            () =>
            {
                _game.Tap("HatTrickHatView/ClickButton");
                // Runs frame by frame until the game accepts input again and keeps the longest
                // list seen: counts of 0, 1, 2, 1 leave the list of 2. ToList is needed because a
                // lazy query would read the nodes again after the pictures are gone. Only direct
                // children of the popup count, which leaves out reward pictures nested deeper.
                for (seen = []; !_game.AcceptsInput; _game.RunFrames())
                    if (
                        GetRewardsShownInNode(GetOpenPopup<HatTrickMainPopup>().Node, inDepth: false).ToList() is var risen
                        && risen.Count > seen.Count
                    )
                        seen = risen;
            }
        )
        {
            AreShownAfterClaim = true,
        };
    }

    /// <summary>Board weeks have their own energy and items, so the cases with the usual energy and items are left out.</summary>
    private RewardPlace CreateBoardWeekOfferPlace()
    {
        var (events, player) = (CurrentGame.Features!.BoardWeekHandler, Player);
        var offer = events.FindAvailableOffer()!;
        return new(
            rewards =>
                rewards.Any(reward => reward.Id == EnergyId || reward.Kind == GameRewardType.Item) ? null : WriteRewards(offer, rewards),
            () =>
            {
                // An earlier round may have bought the offer, so the purchases are forgotten
                // before the popup opens.
                CurrentGame.ShownBoard!.EventEntity!.PurchasedPackages = [];
                BoardWeekOfferPopup.TryOpen(isUserClick: true);
            },
            () => GetRewardsShownInNode(GetOpenPopup<BoardWeekOfferPopup>()?.BundleView.RewardsParent),
            () =>
            {
                // If the popup stays closed, nothing is shown or bought. The test accepts that for
                // the empty set alone.
                if (GetOpenPopup<BoardWeekOfferPopup>() != null)
                    PurchaseGranter.GrantPackage(offer, PendingPurchase.CreatePendingPurchase(offer, click: default), player);
            }
        );
    }

    private static IReward? WriteRewards(RecurringRewardData step, RewardEntry[] rewards)
    {
        step.Items = ConvertItems(rewards, (set, level, amount) => new ItemReward
            {
                SetId = set,
                Level = level,
                Quantity = amount,
            });
        step.Boosters = ConvertBoosters(rewards, (id, amount) => new BoosterReward { Id = id, Quantity = amount });
        step.Collectables = ConvertCurrencies(rewards, (id, amount) => new CollectableReward { Id = id, Quantity = amount });
        // A currency reward left in the step would count on top of the tested ones.
        step.EventCurrencyReward = null;
        return GetConfigIfRewardIsSupported(step, rewards);
    }

    /// <summary>
    /// The specific popups must come before the general pattern, because the first match wins. A
    /// track step is found by its number counted from 1, so step 3 is element 2, and a number out
    /// of range gives null, which reads as no rewards.
    /// </summary>
    private static Node? FindRewardsNodeOfStep(RecurringEventHandlerBase handler) =>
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
                ?? popup.Node.GetComponentsInChildren<RecurringEventTrackStep>().ElementAtOrDefault(handler.Step - 1)?.RewardsLayout.Node,
            _ => null,
        };
}

/*
 * Builds reward sources for the recurring events and the board week offer. A source bundles four
 * delegates: one writes given rewards to the live config, one opens the view, one reads the
 * rewards shown there, and one claims them. The config has to be written before the view is
 * opened, and the write delegate returns null if the config cannot contain the rewards. The
 * delegates of a source share the handler, step or offer that its factory method captured.
 * FindRewardsNodeOfStep knows where each event popup shows the rewards of the current step.
 */
namespace Tests.RewardsTests;

public sealed partial class RewardSourceTests
{
    private static RewardSource CreateEventStepSource(RecurringEventHandlerBase handler)
    {
        // The step is captured once, so writing and claiming use the same object even if the event
        // moves on. The event must have a current step when the source is created.
        var step = handler.Progress.CurrentStep!;
        return new(
            rewards => WriteRewardsToConfig(step, rewards),
            () => handler.OpenEventPopup(),
            () => GetRewardsShownInNode(FindRewardsNodeOfStep(handler)),
            () => step.GrantReward("test")
        );
    }

    /// <summary>
    /// Differs from the step source in its place on the screen: the grand prize has its own row in
    /// the level bar. The prize is looked up again on each call, so the event needs one throughout.
    /// </summary>
    private static RewardSource CreateHatTrickGrandPrizeSource(HatTrickHandler hatTrick) =>
        new(
            rewards => WriteRewardsToConfig(hatTrick.GrandPrize!, rewards),
            () => hatTrick.OpenEventPopup(),
            () =>
                GetRewardsShownInNode(
                    GetOpenPopup<HatTrickMainPopup>().Node.GetComponentInChildren<HatTrickLevelBar>()!.GrandPrizeRewardsLayout.Node
                ),
            () => hatTrick.GrandPrize!.GrantReward("test")
        );

    /// <summary>The pictures of these rewards are visible only while they rise out of the hat.</summary>
    private RewardSource CreateHatTrickHatRewardSource(HatTrickHandler hatTrick)
    {
        // Single throws unless exactly one remote feature has a config of this type.
        var config = AllRemoteFeatures.List.OfType<RemoteFeature<HatTrickConfig>>().Single().Value.ExtraConfig;
        // The claim below taps one hat, so the side reward is set up for tap number 1 of level 1.
        config.RewardProbabilityConfigList = [new() { Level = 1, RewardProbabilities = [new() { TapNumber = 1, SideReward = 1 }, new()] }];
        // Two delegates share this variable: the claim replaces the list and the view returns it.
        // It is empty until the claim has run, which is why this source is marked as showing its
        // rewards after the claim.
        List<RewardEntry> seen = [];
        return new(
            rewards =>
            {
                // A temporary step does the conversion, and its three lists are then moved into
                // the side reward. Whether the rewards fit is checked on the side reward itself,
                // not on this step.
                RecurringEventStepData side = new();
                WriteRewardsToConfig(side, rewards);
                hatTrick.Progress.Steps[0].SupRewards =
                [
                    new()
                    {
                        Items = side.Items,
                        Boosters = side.Boosters,
                        Collectables = side.Collectables,
                    },
                ];
                return GetConfigIfItCanContainRewards(hatTrick.Progress.Steps[0].SupRewards[0], rewards);
            },
            () =>
            {
                // The claim picks one hat, so earlier picks are removed from the saved state and
                // one unit of event currency is added before the popup opens.
                hatTrick.SavedHatTrick.PickedHats.Clear();
                _game.CallCheat("AddEventCurrency", $"eventID={hatTrick.ID}", "amount=1");
                hatTrick.OpenEventPopup();
            },
            () => seen,
            () =>
            {
                _game.Tap("HatTrickHatView/HatButton");
                // Pictures come and go while the animation blocks input, so each frame is examined
                // and the fullest view is kept. If 1, 2 and then 1 rewards are visible, the list
                // with 2 remains. ToList captures the rewards before their pictures vanish.
                for (seen = []; !_game.AcceptsInput; _game.RunFrames())
                    if (
                        GetRewardsShownInNode(GetOpenPopup<HatTrickMainPopup>().Node, includesDescendants: false).ToList() is var risen
                        && risen.Count > seen.Count
                    )
                        seen = risen;
            }
        )
        {
            AreRewardsShownAfterClaim = true,
        };
    }

    /// <summary>Offers of a board week contain its own energy and items, not those of the main board.</summary>
    private RewardSource CreateBoardWeekOfferSource()
    {
        var (events, player) = (CurrentGame.Features!.BoardWeekHandler, Player);
        var offer = events.FindAvailableEventOffer()!;
        return new(
            rewards =>
                rewards.Any(reward => reward.Id == EnergyId || reward.Kind == RewardKind.Item)
                    ? null
                    : WriteRewardsToConfig(offer, rewards),
            () =>
            {
                // A recorded purchase could keep the offer from opening again, so the list is
                // emptied first.
                CurrentGame.ShownBoard!.EventEntity!.PurchasedPackages = [];
                BoardWeekOfferPopup.TryOpen(isOpenedByPlayer: true);
            },
            () => GetRewardsShownInNode(GetOpenPopup<BoardWeekOfferPopup>()?.OfferedPackageView.RewardsParent),
            () =>
            {
                // The popup may not have opened, for instance without an offer to show. Then
                // nothing is granted, which agrees with the view delegate finding no rewards.
                if (GetOpenPopup<BoardWeekOfferPopup>() != null)
                    PurchaseGranter.GrantPackage(offer, PendingPurchase.CreatePendingPurchase(offer, click: default), player);
            }
        );
    }

    /// <summary>
    /// The three lists are replaced even for kinds that are missing from the rewards, so nothing
    /// written earlier remains in them. The event currency is removed for the same reason.
    /// Unlimited energy is not written at all, so a step asked to hold nothing else can end up as
    /// null.
    /// </summary>
    private static IReward? WriteRewardsToConfig(RecurringEventStepData step, RewardEntry[] rewards)
    {
        step.Items = CreateItemConfigs(rewards, (set, level, amount) => new ItemReward
            {
                SetId = set,
                Level = level,
                Quantity = amount,
            });
        step.Boosters = CreateBoosterConfigs(rewards, (id, amount) => new BoosterReward { Id = id, Quantity = amount });
        step.Collectables = CreateCurrencyConfigs(rewards, (id, amount) => new CollectableReward { Id = id, Quantity = amount });
        step.EventCurrencyReward = null;
        return GetConfigIfItCanContainRewards(step, rewards);
    }

    /// <summary>
    /// The arms run from special to general: the named popups have a row of their own, and others
    /// show either stations or a track. An active station wins; without one, the step number
    /// selects the track view. Step numbers start at 1, so step 3 is at index 2. A missing view or
    /// popup gives null.
    /// </summary>
    private static Node? FindRewardsNodeOfStep(RecurringEventHandlerBase handler) =>
        PopupManager.FindPopupInTopLayer<RecurringEventPopupBase>() switch
        {
            RushMapPopup map => map.StepRewardsLayout.Node,
            HatTrickMainPopup stage => stage.RewardsForFindingBunnyLayout.Node,
            GuessWhoMainPopup scene => scene.WallRewardsLayout.Node,
            RaceMainPopup race => race.Node.GetComponentInChildren<RaceChest>()!.RewardsLayout.Node,
            { } popup => popup
                .Node.GetComponentsInChildren<GalacticDreamStationView>()
                .Find(station => station.ProgressBarArea.Active)
                ?.RewardRow.Node
                ?? popup
                    .Node.GetComponentsInChildren<RecurringEventTrackStepView>()
                    .ElementAtOrDefault(handler.Progress.CurrentStepNumber - 1)
                    ?.RewardsLayout.Node,
            _ => null,
        };
}

/*
 * Picks the effect of using an item from the type of its data. Currencies go to the collector,
 * pick boxes open a popup, and all other types go to the item's SpawnerTaps. The caller,
 * OnItemClicked, has already ruled out unselected and bubbled items.
 */
namespace RibbonRoom;

/// <summary>What happens when the player taps a selected item: it is collected, lets the player choose a reward, or gives an item.</summary>
public sealed class ItemUse(ItemController item, CurrencyCollector currencyCollector, BoardScreenParts screenParts)
{
    public void Start()
    {
        // An item whose set is found here does nothing when used, not even highlight its buttons.
        if (ItemsOfFeaturesWithoutConfig.FindItemSet(item.Entity.SetID) != null)
            return;
        switch (item.Data)
        {
            case EventCurrencyBoardItem:
                currencyCollector.CollectEventCurrency(item);
                break;
            case CollectableBoardItem collectable:
                currencyCollector.CollectCurrencyItem(item, collectable);
                break;
            case PickBoxBoardItem:
                PopupManager.Open<PickBoxSelectionPopup>(popup => popup.Initialize(item));
                break;
            case DailyChallengePickBoxBoardItem:
                // The popup opens only if the item's feature has a handler; otherwise the use ends
                // silently.
                if (CurrentGame.Features?.GetHandler<DailyChallengeDayHandler>(item.Data.FeatureID) != null)
                    PopupManager.Open<DailyChallengeRewardChoicePopup>(popup => popup.Initialize(item));
                break;
            default:
                // Wrapped on its own so that an error in the info area does not keep the item from
                // being used.
                Log.RunAndLogErrors(() => screenParts.SelectedItemInfoController?.HighlightVisibleButtons());
                item.SpawnerTaps.UseSpawnerOrMachine();
                break;
        }
    }
}

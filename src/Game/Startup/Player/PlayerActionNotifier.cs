/*
 * Translates currency changes into calls on the features' action handlers, which go out through
 * the feature manager.
 */
namespace RibbonRoom;

/// <summary>Notifies features when the player spends or collects currency.</summary>
public sealed class PlayerActionNotifier(FeatureManager featureManager) : IEventReceiver<PlayerDataEvents.CurrencyChanged>
{
    public void OnEvent(PlayerDataEvents.CurrencyChanged e)
    {
        // The sign of the amount separates spending from collecting. Gained energy or gems and
        // spent coins match no case and are ignored.
        switch ((CollectableType)e.CurrencyId, e.AmountChange)
        {
            case (CollectableType.Energy, < 0):
                // Handlers get the spent amount as a positive number: a change of -5 arrives as 5.
                NotifyPlayerActionHandlers(nameof(IPlayerActionHandler.OnEnergySpent), feature => feature.OnEnergySpent(-e.AmountChange));
                break;
            case (CollectableType.Gem, < 0):
                NotifyPlayerActionHandlers(nameof(IPlayerActionHandler.OnGemsSpent), feature => feature.OnGemsSpent(-e.AmountChange));
                break;
            case (CollectableType.Coin, > 0):
                NotifyPlayerActionHandlers(nameof(IPlayerActionHandler.OnCoinsCollected), feature =>
                    feature.OnCoinsCollected(e.AmountChange, e.Reason)
                );
                break;
        }
    }

    private void NotifyPlayerActionHandlers(string methodName, Action<IPlayerActionHandler> notify) =>
        featureManager.NotifyFeatures(methodName, notify);
}

/*
 * Plays the two events by simulated taps, one per round, for as long as the topmost matching popup
 * reports that the player still has event currency. Each round looks up the popup again and
 * collects the hats and tiles that can be tapped now. Without any, it tries the general popup
 * buttons instead. The result tells the caller whether at least one tap was made.
 */
namespace Workbench;

/// <summary>Plays two events in their popups: Hat Trick and Guess Who.</summary>
internal sealed class HatAndTileMoves(SimulatedPointer pointer)
{
    private const int MaxTapsOnHatsAndTiles = 40;
    private const float MaxEventAnimationSeconds = 15;

    /// <summary>Opens hats (Hat Trick) or tiles (Guess Who) while the player has the currency for them.</summary>
    public bool TryPlayHatTrickOrGuessWho()
    {
        var tapCount = 0;
        while (tapCount < MaxTapsOnHatsAndTiles && !PopupMoves.IsInTutorial)
        {
            var popup = PopupManager.FindPopupInTopLayer<OwnCurrencyEventMainPopup>();
            if (popup?.Handler is not IEventWithOwnCurrency currencyHandler || !currencyHandler.DoesPlayerHaveEventCurrency())
                break;
            var hatsAndTiles = GetReachableHatsAndTiles(popup);
            if (hatsAndTiles.Count > 0)
            {
                const int DistanceBetweenTaps = 7;
                // Steps through the list in strides of 7 and wraps around, so that successive taps
                // do not hit neighbours: with nine buttons the indices are 0, 7, 5, 3.
                var scatteredIndex = tapCount * DistanceBetweenTaps % hatsAndTiles.Count;
                pointer.Tap(SimulatedPointer.GetScreenPosition(hatsAndTiles[scatteredIndex]), SimulatedPointer.SecondsToReadScreen);
            }
            else if (!pointer.TapIfVisible(PopupMoves.PreferredPopupButtons))
                break;
            tapCount++;
            pointer.WaitUntilGameAcceptsInput(MaxEventAnimationSeconds);
        }
        return tapCount > 0;
    }

    /// <summary>
    /// Leaves out broken tiles, and buttons that are inactive or that the pointer cannot reach.
    /// </summary>
    private static List<Node> GetReachableHatsAndTiles(OwnCurrencyEventMainPopup popup)
    {
        var hats = popup.Node.GetComponentsInChildren<HatTrickHatView>(activeOnly: true);
        var tiles = popup.Node.GetComponentsInChildren<GuessWhoTileView>(activeOnly: true).Where(tile => !tile.Cell.IsTileBroken);
        var buttons = hats.Select(hat => hat.HatButton.Node).Concat(tiles.Select(tile => tile.TileButton.Node));
        return [.. buttons.Where(button => button.IsActiveInTree && HeadlessEngine.CanPointerReach(button))];
    }
}

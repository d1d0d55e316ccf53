/*
 * Shows on the makeover button what the player can do next: the price of the cheapest task, and a
 * badge if it is affordable or a new character waits. The initialized board supplies the save and
 * the makeover data, and UpdateUI works from these. It must be called again when coins or tasks
 * change, as nothing here watches them.
 */
namespace RibbonRoom;

/// <summary>The button that opens the makeover.</summary>
public class MakeoverTaskButton : GameComponent, IEventReceiver<BoardEvents.BoardInitialized>
{
    public Node ButtonParent = null!;
    public Button TaskButton = null!;
    public Node NotificationBadge = null!;
    public AnimationPreset BadgeAnimation = null!;
    public Node NewCharacterEffect = null!;
    public Node PricePanel = null!;
    public Label PriceText = null!;

    /// <summary>
    /// Null until the board is initialized; _makeoverData is set together with it, so checking this
    /// one covers both.
    /// </summary>
    private PlayerSave? _playerSave;
    private MakeoverData _makeoverData = null!;

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        (_playerSave, _makeoverData) = (e.PlayerSave, e.BoardData.MakeoverData);
        UpdateUI();
    }

    public void UpdateUI()
    {
        if (_playerSave is null)
            return;
        var meta = _playerSave.Meta;
        // Null while a new character is waiting or if there are no active tasks; the price panel
        // is then hidden.
        var cheapestTask = meta.WaitingNewCharacter ? null : _makeoverData.GetActiveTasks(meta).MinBy(task => task.CoinAmount);
        // With 5 characters, meta level 5 is the last, and no new character is announced.
        var isLastCharacter = meta.MetaLevel == _makeoverData.Characters.Count;
        var isNewCharacterWaiting = meta.WaitingNewCharacter && !isLastCharacter;
        // Comparing a null price gives false, so no task means no badge from this side. A price
        // equal to the coins counts as affordable.
        var canAffordTask = cheapestTask?.CoinAmount <= _playerSave.User.Coin;
        NotificationBadge.SetActive(isNewCharacterWaiting || canAffordTask);
        NewCharacterEffect.SetActive(isNewCharacterWaiting);
        PricePanel.SetActive(cheapestTask != null);
        if (cheapestTask != null)
            PriceText.Text = NumberFormatter.Format(cheapestTask.CoinAmount);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        TaskButton.Clicked += () => MakeoverTaskPopup.Open();
        BadgeAnimation.StartAnimation(NotificationBadge);
    }
}

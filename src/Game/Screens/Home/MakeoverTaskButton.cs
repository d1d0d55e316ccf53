namespace RibbonRoom;

/// <summary>The makeover button. It shows the next price, and a badge when a task is affordable or a new character is waiting.</summary>
public class MakeoverTaskButton : GameComponent, IEventReceiver<BoardEvents.BoardInitialized>
{
    public Node ButtonParent = null!;
    public Button TaskButton = null!;
    public Node NotificationBadge = null!;
    public AnimationLoop BadgeLoop = null!;
    public Node NewCharacterEffect = null!;
    public Node PricePanel = null!;
    public Label PriceText = null!;

    private BoardEntity? _boardEntity;
    private MakeoverData _makeoverData = null!;

    public void SetNewCharacterEffectActive(bool isActive) => NewCharacterEffect.SetActive(isActive);

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        (_boardEntity, _makeoverData) = (e.BoardEntity, e.MetaData);
        UpdateUI();
    }

    public void UpdateUI()
    {
        if (_boardEntity is null)
            return;
        var meta = _boardEntity.Meta;
        var cheapestTask = meta.WaitingNewCharacter ? null : _makeoverData.GetOpenTasksOfStage(meta).MinBy(task => task.CoinAmount);
        var isNewCharacterWaiting = meta.WaitingNewCharacter && _makeoverData.Characters.Count != meta.MetaLevel;
        var canAffordTask = cheapestTask?.CoinAmount <= _boardEntity.User.Coin;
        NotificationBadge.SetActive(isNewCharacterWaiting || canAffordTask);
        PricePanel.SetActive(cheapestTask != null);
        if (cheapestTask != null)
            PriceText.Text = cheapestTask.CoinAmount.ToString();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        TaskButton.Clicked += () => MetaTasksPopup.Open();
        BadgeLoop.StartAnimation(NotificationBadge);
    }
}

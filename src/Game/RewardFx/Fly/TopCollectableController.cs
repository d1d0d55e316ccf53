namespace VevazAzovaz.RewardFx;

/// <summary>The values the counters show. A grant changes the record at once; these follow as its pieces land.</summary>
public sealed class TopCollectableController
{
    /// <summary>Longer than any pause between a grant and the start of its flight.</summary>
    private const float StaleAfterSeconds = 3;

    private BoardEntity? _boardEntity;
    private bool _isInitialized;
    private float _staleFor;
    private (Node Panel, SortingData Before)? _liftedGemPanel;

    public int Energy { get; private set; }
    public int Gem { get; private set; }
    public int Coin { get; private set; }
    public int XP { get; private set; }
    public int BoardEventSpecialEnergy { get; private set; }

    private UserEntity? User => _boardEntity?.User;

    public void InjectEntity(BoardEntity boardEntity)
    {
        if (_isInitialized)
            return;
        _isInitialized = true;
        _boardEntity = boardEntity;
        ForceUpdateEntityData(includeTexts: true);
    }

    public void OnAppRestart() => _isInitialized = false;

    public void SetBoardEventSpecialEnergy(int specialEnergy) => BoardEventSpecialEnergy = specialEnergy;

    public void UpdateTexts()
    {
        EventBusRaiser.EnergyUpdateUI(Math.Max(0, Energy), 0, false, true, false, -1);
        EventBusRaiser.GemUpdateUI(Math.Max(0, Gem), false, true);
        EventBusRaiser.CoinUpdateUI(Math.Max(0, Coin), false, true);
        EventBusRaiser.XPUpdateUI(Math.Max(0, XP), false, true, false);
    }

    public void ForceUpdateEntityData(bool includeTexts)
    {
        if (User is not { } user)
            return;
        (Energy, Gem, Coin, XP) = (user.Energy, user.Gem, user.Coin, user.LevelXP);
        if (includeTexts)
            UpdateTexts();
    }

    public void UpdateXP() => XP = User?.LevelXP ?? XP;

    /// <summary>Mends a counter that missed a change, once nothing has flown or waited for a while.</summary>
    public void ReloadWhenStale(bool rewardsUnderway, float elapsed)
    {
        bool stale =
            !rewardsUnderway
            && _isInitialized
            && User is { } user
            && (Energy, Gem, Coin, XP) != (user.Energy, user.Gem, user.Coin, user.LevelXP);
        _staleFor = stale ? _staleFor + elapsed : 0;
        if (_staleFor < StaleAfterSeconds)
            return;
        LogManager.Log($"Counters reloaded; they showed energy {Energy}, gems {Gem}, coins {Coin}, XP {XP}");
        ForceUpdateEntityData(includeTexts: true);
    }

    public void CalculateEnergyChange(EntityUpdateEvent.CalculateEnergyChange e)
    {
        int amount = e.IsEventEnergy ? BoardEventSpecialEnergy += e.ChangeAmount : Energy += e.ChangeAmount;
        EventBusRaiser.EnergyUpdateUI(Math.Max(0, amount), e.ChangeAmount, e.MakeImpactAnim, e.Meta, e.IsEventEnergy, e.EventIndex);
    }

    public void CalculateGemChange(EntityUpdateEvent.CalculateGemChange e) =>
        EventBusRaiser.GemUpdateUI(Math.Max(0, Gem += e.ChangeAmount), e.MakeImpactAnim, e.Meta);

    public void CalculateCoinChange(EntityUpdateEvent.CalculateCoinChange e) =>
        EventBusRaiser.CoinUpdateUI(Math.Max(0, Coin += e.ChangeAmount), e.MakeImpactAnim, e.Meta);

    public void CalculateXPChange(EntityUpdateEvent.CalculateXPChange e) =>
        EventBusRaiser.XPUpdateUI(Math.Max(0, XP += e.ChangeAmount), e.MakeImpactAnim, e.Meta, e.IsGoingLevelUp);

    /// <summary>Lifts the gem counter of the current screen above a popup that deals in gems, or puts it back.</summary>
    public void ArrangeCollectablePanelInteractable(bool isMeta, bool gemOverrideSorting, int popupSortingOrder)
    {
        if (_liftedGemPanel is var (lifted, rest) && lifted.IsAlive())
            SortingLayerManager.SetObjectSortingData(lifted, rest);
        _liftedGemPanel = null;

        var scene = SceneController.Instance;
        var panel = isMeta ? scene?.MetaContextService?.TopGemPanelMeta : scene?.GameplayScaledCanvasView?.TopGemPanelGameplay;
        if (!gemOverrideSorting || !panel.IsAlive())
            return;
        _liftedGemPanel = (panel, SortingLayerManager.GetSortingData(panel));
        SortingLayerManager.SetObjectSortingData(panel, SortingLayer.Popup, popupSortingOrder + 1);
    }
}

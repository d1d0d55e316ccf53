namespace RibbonRoom;

/// <summary>The board, the currencies and the inventory prices that a new player starts with.</summary>
public class BalanceInitialBoardModel : RemoteConfig<BalanceInitialBoardModel>
{
    protected override string ConfigName => "default_initial_board_config";

    public List<int> InventoryPriceList = [];
    public List<BoardPositionData> InitialPositionData = [];
    public int InitialGemAmount;
    public int InitialCoinAmount;
    public int InitialEnergyAmount;
}

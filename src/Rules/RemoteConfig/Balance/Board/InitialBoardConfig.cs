namespace RibbonRoom;

/// <summary>The board, the currencies and the inventory prices that a new player starts with.</summary>
public class InitialBoardConfig : RemoteConfig<InitialBoardConfig>
{
    protected override string ConfigName => "default_initial_board_config";

    public List<int> InventoryPriceList = [];
    public List<InitialCellData> InitialPositionData = [];
    public int InitialGemAmount;
    public int InitialCoinAmount;
    public int InitialEnergyAmount;
}

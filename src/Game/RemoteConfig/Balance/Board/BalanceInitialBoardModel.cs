namespace RibbonRoom;

/// <summary>What a new player starts with.</summary>
public class BalanceInitialBoardModel : RemoteRecord<BalanceInitialBoardModel>
{
    protected override string Resource => "default_initial_board_config";

    public List<int> InventoryPriceList = [];
    public List<BoardPositionData> InitialPositionData = [];
    public int InitialGemAmount;
    public int InitialCoinAmount;
    public int InitialEnergyAmount;
}

using System.Diagnostics.CodeAnalysis;
using SetDictionary = Groundwork.SerializableDictionary<int, RibbonRoom.BoardItemSetData>;

namespace RibbonRoom;

/// <summary>Finds a board's item sets: in the dictionary that the balance puts in force, then in those of the running features.</summary>
public class BoardItemDictionaryHandler(SetDictionary? boardItemDictionary, SetDictionary? boardItemDictionaryVariant)
{
    public List<SetDictionary> RemoteBoardItemDictionaries =>
        CurrentGame.Features?.GetHandlers<IBoardItemHandler>().ConvertAll(handler => handler.GetBoardItemDictionary()) ?? [];

    public List<BoardItemSetData> Values
    {
        get
        {
            TryGetBalanceBoardItemDictionary(out var own);
            // Things that never lie on this board are found by their number, but are not counted among its own.
            var guests = CurrentGame.Features?.GetHandlers<IBoardItemHandler>().FindAll(handler => handler.HasBoardItem()) ?? [];
            return [.. own?.Values.AsEnumerable() ?? [], .. guests.SelectMany(handler => handler.GetBoardItemDictionary().Values)];
        }
    }

    /// <summary>Gives the dictionary in force and tells whether it is the variant.</summary>
    public bool TryGetBalanceBoardItemDictionary(out SetDictionary? boardDic)
    {
        var config = CurrentGame.Balance.BalanceItemSetConfig;
        if (config == null)
            LogManager.LogWarning("TryGetBalanceBoardItemDictionary BalanceItemSetConfig null");
        bool isVariant = config?.UseVariantItemDictionary ?? true;
        boardDic = isVariant ? boardItemDictionaryVariant : boardItemDictionary;
        return isVariant;
    }

    public bool TryGetValue(int setID, [NotNullWhen(true)] out BoardItemSetData? setData)
    {
        TryGetBalanceBoardItemDictionary(out var own);
        return TryGet(own, setID, out setData) || TryGetFromRemoteBoardItemDictionary(setID, out setData);
    }

    public bool TryGetFromRemoteBoardItemDictionary(int setID, [NotNullWhen(true)] out BoardItemSetData? setData)
    {
        foreach (var dictionary in RemoteBoardItemDictionaries)
            if (TryGet(dictionary, setID, out setData))
                return true;
        setData = UnavailableFeatureItems.Find(setID);
        return setData != null;
    }

    private static bool TryGet(SetDictionary? dictionary, int setID, [NotNullWhen(true)] out BoardItemSetData? set)
    {
        set = null;
        return dictionary != null && dictionary.TryGetValue(setID, out set);
    }
}

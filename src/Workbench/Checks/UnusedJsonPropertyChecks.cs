using System.Reflection;
using System.Reflection.Emit;
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Finds members in content files that the game loads but never uses.</summary>
internal static class UnusedJsonPropertyChecks
{
    private const BindingFlags DeclaredMemberFlags =
        BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;

    /// <summary>The index in <see cref="OpCodesByValue"/> of the first operation that is encoded in two bytes.</summary>
    private const int IndexOfFirstTwoByteOpCode = 0x100;

    private static readonly OpCode[] OpCodesByValue = CreateOpCodeTable();

    [ContentCheck]
    private static IEnumerable<string> FindUnusedJsonProperties()
    {
        var unusedNames = FindJsonPropertyNamesNotReadByCode().Except(GetJsonPropertyNamesUsedByViews()).ToHashSet();
        return from file in Assets.ListFiles("", "*.json")
            where !file.StartsWith("texts/", StringComparison.Ordinal)
            from name in ((JContainer)JToken.Parse(Assets.ReadText(file)))
                .Descendants()
                .OfType<JProperty>()
                .Select(property => property.Name)
            where unusedNames.Contains(name)
            select $"content/{file}: the game does not use {name}: remove it, or check its spelling";
    }

    private static IEnumerable<string> FindJsonPropertyNamesNotReadByCode()
    {
        var gameTypes = GameBoot.GameAssemblies.SelectMany(assembly => assembly.GetTypes()).ToList();
        var readMembers = gameTypes.SelectMany(GetMethodsAndConstructors).SelectMany(GetMembersReadBy).ToHashSet();
        var membersByJsonName =
            from type in gameTypes
            where type.Namespace != nameof(ConfigSdk) // The classes of the SDK are sent over the network, and not read from files.
            where type != typeof(TaskRewardsForAnalytics) // Sent to analytics, and not read from a file.
            from member in type.GetMembers()
            where member is FieldInfo { IsStatic: false } or PropertyInfo { SetMethod.IsStatic: false }
            group member by member.GetCustomAttribute<JsonPropertyAttribute>()?.PropertyName ?? member.Name;
        return membersByJsonName.Where(members => !members.Any(readMembers.Contains)).Select(members => members.Key);
    }

    /// <summary>The "skin" attribute in a view names the member of the event's theme that contains the picture or color.</summary>
    private static IEnumerable<string> GetJsonPropertyNamesUsedByViews() =>
        Assets
            .ListFiles("views", "*.xml")
            .SelectMany(view => Regex.Matches(Assets.ReadText(view), @"\bskin=""([\w ]+)"""))
            .SelectMany(skin => skin.Groups[1].Value.Split(' '));

    // Leaves out the generated methods of records, because they use all members.
    private static IEnumerable<MethodBase> GetMethodsAndConstructors(Type type) =>
        type.GetMethods(DeclaredMemberFlags)
            .Concat<MethodBase>(type.GetConstructors(DeclaredMemberFlags))
            .Where(method => method.Name is not ("Equals" or "GetHashCode" or "PrintMembers" or "Deconstruct" or "<Clone>$"))
            .Where(method => !(method is ConstructorInfo && method.GetParameters() is [var original] && original.ParameterType == type));

    private static IEnumerable<MemberInfo> GetMembersReadBy(MethodBase method)
    {
        var code = method.GetMethodBody()?.GetILAsByteArray();
        if (code == null)
            yield break;
        var typeArguments = method.DeclaringType!.IsGenericType ? method.DeclaringType.GetGenericArguments() : null;
        var methodArguments = method.IsGenericMethod ? method.GetGenericArguments() : null;
        var position = 0;
        while (position < code.Length)
        {
            var operation = ReadOpCode(code, position);
            position += operation.Size;
            if (ReadsOrCallsMember(operation))
            {
                var usedMember = method.Module.ResolveMember(BitConverter.ToInt32(code, position), typeArguments, methodArguments);
                var readMember = FindFieldOrPropertyReadByMethod(usedMember, method);
                if (readMember != null)
                    yield return readMember;
            }
            position += GetOperandSize(operation.OperandType, code, position);
        }
    }

    private static OpCode ReadOpCode(byte[] code, int position)
    {
        const byte TwoByteMark = 0xFE;
        var hasTwoBytes = code[position] == TwoByteMark;
        return OpCodesByValue[hasTwoBytes ? IndexOfFirstTwoByteOpCode + code[position + 1] : code[position]];
    }

    private static bool ReadsOrCallsMember(OpCode operation)
    {
        var usesMember = operation.OperandType is OperandType.InlineField or OperandType.InlineMethod or OperandType.InlineTok;
        var writesField = operation == OpCodes.Stfld || operation == OpCodes.Stsfld;
        return usesMember && !writesField;
    }

    /// <summary>
    /// Returns a used field itself, or the property to which a used getter belongs. Returns null for other members, and for a getter that
    /// calls itself.
    /// </summary>
    private static MemberInfo? FindFieldOrPropertyReadByMethod(MemberInfo? usedMember, MethodBase reader)
    {
        var declaredMember = FindDeclaredMember(usedMember);
        if (declaredMember is FieldInfo)
            return declaredMember;
        if (declaredMember is not MethodInfo { IsSpecialName: true } method)
            return null;
        var isGetter = method.Name.StartsWith("get_", StringComparison.Ordinal);
        var callsItself = method == reader;
        if (!isGetter || callsItself)
            return null;
        return method.DeclaringType!.GetProperties(DeclaredMemberFlags).FirstOrDefault(property => property.GetMethod == method);
    }

    /// <summary>
    /// Returns the member of <c>List&lt;T&gt;</c> for a member of <c>List&lt;int&gt;</c>, and members of types that are not generic
    /// unchanged.
    /// </summary>
    private static MemberInfo? FindDeclaredMember(MemberInfo? usedMember)
    {
        var type = usedMember?.DeclaringType;
        if (type == null)
            return null;
        if (!type.IsGenericType || type.IsGenericTypeDefinition)
            return usedMember;
        return type.GetGenericTypeDefinition()
            .GetMembers(DeclaredMemberFlags)
            .FirstOrDefault(member => member.MetadataToken == usedMember!.MetadataToken);
    }

    private static int GetOperandSize(OperandType operand, byte[] code, int position) =>
        operand switch
        {
            OperandType.InlineNone => 0,
            OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
            OperandType.InlineVar => 2,
            OperandType.InlineI8 or OperandType.InlineR => 8,
            OperandType.InlineSwitch => 4 + 4 * BitConverter.ToInt32(code, position), // The number of targets, and the targets
            _ => 4,
        };

    private static OpCode[] CreateOpCodeTable()
    {
        var codes = new OpCode[0x200];
        foreach (var code in typeof(OpCodes).GetFields().Select(field => (OpCode)field.GetValue(null)!))
            codes[code.Size == 1 ? code.Value : IndexOfFirstTwoByteOpCode + (code.Value & 0xFF)] = code;
        return codes;
    }
}

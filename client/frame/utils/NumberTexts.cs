using System.Globalization;
using System.Text;

namespace Tidewarden.Client;

public enum CostCurrencyType { Money, Diamond, Cash }

public enum GiftBagDiscountType { Default, Discount, SendMore }

/// <summary>Amounts and prices, written the same way in every window.</summary>
public static class NumberTexts
{
    private static readonly string[] s_moneyUnits = ["K", "M", "B", "T"];
    private static readonly CultureInfo Invariant = CultureInfo.InvariantCulture;

    extension(Utils)
    {
        /// <summary>1234567 as "1,234,567".</summary>
        public static string FormatNum(long amount) => amount.ToString("N0", Invariant);

        public static string FormatMoneyString(string digits) => Utils.FormatMoneyString(digits, new StringBuilder(64));

        /// <summary>Groups by three from the right, in the caller's builder, which is cleared first.</summary>
        public static string FormatMoneyString(string digits, StringBuilder builder)
        {
            builder.Clear();
            int first = digits.StartsWith('-') ? 1 : 0;
            for (int i = 0; i < digits.Length; i++)
            {
                if (i > first && (digits.Length - i) % 3 == 0) builder.Append(',');
                builder.Append(digits[i]);
            }
            return builder.ToString();
        }

        /// <summary>"999", "1.3K", "13K", "123M": one rounded decimal below 100, cut to a whole number from there on.</summary>
        public static string ShortenMoney(long amount)
        {
            if (amount < 1000) return amount.ToString(Invariant);
            (float value, string unit) = InUnits(amount);
            return (value >= 100 ? ((long)value).ToString(Invariant) : value.ToString("#.#", Invariant)) + unit;
        }

        /// <summary>1500 with 2 decimals as "1.50K".</summary>
        public static string ShortenMoney(long amount, int decimals)
        {
            if (amount < 1000) return amount.ToString(Invariant);
            (float value, string unit) = InUnits(amount);
            return value.ToString(WithDecimals(decimals), Invariant) + unit;
        }

        /// <summary>A price in coins, with three digits: "1.21M". It is rounded up, so whoever has what it says can pay it.</summary>
        public static string ShortenPrice(long price)
        {
            long step = 1;
            while (price / step >= 1000) step *= 10;
            decimal value = (price + step - 1) / step * step;
            int unit = -1;
            while (value >= 1000 && unit < s_moneyUnits.Length - 1)
            {
                value /= 1000;
                unit++;
            }
            return value.ToString("0.##", Invariant) + (unit < 0 ? "" : s_moneyUnits[unit]);
        }

        /// <summary>Fills a pattern with the number and date rules of the player's language.</summary>
        public static string Format(string? pattern, params object?[]? args) =>
            StringUtils.Format(LanguageController.CurrentCultureInfo, pattern, args);

        /// <summary>The struck-through price beside an offer, from the store's own price text ("$4.99", "4,99 €").</summary>
        public static string CalculateFakePrice(string storePrice, double discount, GiftBagDiscountType type)
        {
            if (type == GiftBagDiscountType.Discount && discount >= 1) return storePrice;

            StringBuilder number = new(), symbol = new();
            for (int i = 0; i < storePrice.Length; i++)
            {
                StringBuilder part = IsOfNumber(storePrice, i) ? number : symbol;
                part.Append(storePrice[i]);
            }
            (double price, int decimals) = ReadPrice(number.ToString());
            if (storePrice.LastIndexOf('.') == 0) decimals = 0;

            if (discount > 0 && type == GiftBagDiscountType.SendMore) price *= 1 + discount;
            if (discount > 0 && type == GiftBagDiscountType.Discount) price /= 1 - discount;

            string text = price.ToString(WithDecimals(decimals), Invariant);
            if (decimals == 0) text = Utils.FormatMoneyString(text);
            return storePrice != "" && !IsOfNumber(storePrice, 0) ? symbol + text : text + symbol;
        }

        /// <summary>The text behind an inline coin or diamond, for the rich-text widget.</summary>
        public static string GetImgPriceRichText(string text, float scale, CostCurrencyType currency) => currency switch
        {
            CostCurrencyType.Money => $"{StringUtils.Format(Utils.MoneyRichTag, scale)} {text}",
            CostCurrencyType.Diamond => $"{StringUtils.Format(Utils.DiamondRichTag, scale)} {text}",
            CostCurrencyType.Cash => text,
            _ => "",
        };
    }

    private static (float Value, string Unit) InUnits(long amount)
    {
        float value = amount;
        int unit = -1;
        while (value >= 1000 && unit < s_moneyUnits.Length - 1)
        {
            value /= 1000;
            unit++;
        }
        return (value, s_moneyUnits[unit]);
    }

    private static string WithDecimals(int decimals) => "0." + new string('0', Math.Max(0, decimals));

    // The point of "Rs.100" or "100 kr." belongs to the currency.
    private static bool IsOfNumber(string text, int i)
    {
        if (char.IsAsciiDigit(text[i])) return true;
        bool isBeforeDigit = i + 1 < text.Length && char.IsAsciiDigit(text[i + 1]);
        bool isAfterLetter = i > 0 && char.IsLetter(text[i - 1]);
        return text[i] is '.' or ',' && isBeforeDigit && !isAfterLetter;
    }

    // Stores write 1,234.50 or 1.234,50 or 1.234.000, by country.
    private static (double Price, int Decimals) ReadPrice(string number)
    {
        int mark = number.AsSpan().LastIndexOfAny('.', ',');
        int after = number.Length - mark - 1;
        bool isDecimalMark = mark >= 0 && (number[mark] == ',' ? after <= 2 : number.IndexOf('.') == mark);

        string whole = (isDecimalMark ? number[..mark] : number).Replace(".", "").Replace(",", "");
        string plain = isDecimalMark ? $"{whole}.{number[(mark + 1)..]}" : whole;
        double.TryParse(plain, NumberStyles.AllowDecimalPoint, Invariant, out double price);
        return (price, isDecimalMark ? after : 0);
    }
}
